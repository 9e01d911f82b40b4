import { DialogHosts } from "../platform/dialogs/ui";
import { shownPage, Template, view } from "../platform/views";

/** The one tree: the page of the current address, and what lies above every page. */
export const App = view(() => {
  const page = shownPage();
  return (
    <>
      {page && <Template name={page.name} data={page.data} />}
      <DialogHosts />
    </>
  );
});
