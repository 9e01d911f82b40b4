/*
 * Renders the index, music and side screens next to each other and lets a ScreenStage decide which
 * is visible. A screen is drawn on its first visit and then stays mounted, so it keeps its state
 * while hidden. Signed-out visitors get a public page or are redirected, and a status cover
 * replaces the screens while signing in or out.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { fullName } from "../../../imports/lib/names";
import { userIsBeingImpersonated } from "../../../imports/user/userIsBeingImpersonated";
import { Account } from "../../../platform/connection";
import { device } from "../../../platform/device";
import { ToastAlert } from "../../../platform/dialogs";
import { AddressDialog } from "../../../platform/dialogs/ui";
import { router } from "../../../platform/router";
import { hasTemplate, Template, view } from "../../../platform/views";
import { addressDialogs, AddressDialogContents } from "./addressDialogs";
import { setActiveScreen, setFullyVisibleScreen } from "./screens";
import type { ScreenName } from "./screens";
import { ScreenStage } from "./ScreenStage";

interface AppContainerProps {
  screen: ScreenName;
  /** What the side screen shows. */
  template?: string;
  /** Shown to signed-out visitors in place of the screens. */
  publicPage?: string;
}

const screenClasses: [ScreenName, string][] = [
  ["index", "index-page"],
  ["music", "music-page"],
  ["side", "side-page"],
];

/**
 * Names without a defined template are skipped when drawn.
 */
const floatingWindows = ["helpWindow", "contactWindow", "webAudioMeteringWindow"];

/** The signed-in application: three screens in one place, of which one is shown, and what floats above them. */
export const AppContainer = view(({ screen, template, publicPage }: AppContainerProps) => {
  // The initializer runs once, so the stage keeps its elements and running animations across
  // renders.
  const [stage] = useState(() => new ScreenStage());
  const drawn = useRef(new Set<ScreenName>());
  // Holds the side screen's last template while another screen is shown, so its contents do not
  // change as it slides away.
  const sideTemplate = useRef(template);
  const isSignedIn = Account.userId() !== null;
  // Signing in counts as done once the record's creation date is there, even if the login call is
  // still running.
  const isSigningIn = Account.loggingIn() && !Account.user("createdAt")?.createdAt;
  const isSigningOut = Account.loggingOut();
  const areScreensHidden = !isSignedIn || isSigningIn || isSigningOut;
  if (isSignedIn) {
    // Changed during the render because the markup below reads both refs in the same pass.
    drawn.current.add(screen);
    if (screen === "side") sideTemplate.current = template;
  }

  // React attaches element refs before layout effects run, so the stage already knows the screens,
  // and it can arrange them before the browser paints.
  useLayoutEffect(() => {
    if (!isSignedIn) return sendOn(publicPage);
    if (screen === "side") ToastAlert.hide();
    setActiveScreen(screen);
    stage.show(screen);
  }, [isSignedIn, screen, stage, publicPage]);
  // The empty dependency list makes this cleanup run only when the container goes, not between
  // screens.
  useLayoutEffect(
    () => () => {
      setActiveScreen("");
      setFullyVisibleScreen("");
    },
    [],
  );

  // Making these elements runs none of the pages; a page starts only when it is placed in the
  // markup below.
  const contents: Record<ScreenName, React.ReactNode> = {
    index: <Template name="indexPage" />,
    music: <Template name="musicPage" />,
    side: <Template name="sidePageLayout" data={{ template: sideTemplate.current }} />,
  };
  return (
    <>
      <div className={`appContainer${areScreensHidden ? " hide" : ""}`}>
        {screenClasses.map(([name, className]) => (
          <main
            key={name}
            className={`appContainer-screen ${className}`}
            data-impersonated-user={impersonatedUser()}
            ref={(element) => void (element && stage.elements.set(name, element))}
          >
            {drawn.current.has(name) && contents[name]}
          </main>
        ))}
        {!areScreensHidden && floatingWindows.map((name) => <OptionalTemplate key={name} name={name} />)}
      </div>
      {!isSignedIn && publicPage && <OptionalTemplate name={publicPage} />}
      {(isSigningIn || isSigningOut) && (
        <div className="appContainer-loggingInOut" role="status">
          <p>{isSigningOut ? "Logging out..." : ""}</p>
          <span className="loading-dots" aria-hidden />
        </div>
      )}
      <AddressDialog
        names={Object.keys(addressDialogs).filter((name) => hasTemplate(addressDialogs[name]!.template))}
        className={(name) => addressDialogs[name]!.className}
      >
        {(name, close) => <AddressDialogContents name={name} close={close} />}
      </AddressDialog>
    </>
  );
});

function OptionalTemplate({ name }: { name: string }) {
  return hasTemplate(name) ? <Template name={name} /> : null;
}

/** Where a signed-out visitor belongs who has no page here. */
function sendOn(publicPage: string | undefined): void {
  // The first match wins. The phone app goes to the root and app mode to the login page; elsewhere
  // a public page with a template stays put. Replacing the history entry keeps the Back button
  // from returning to an address that redirects again.
  const { isPhoneApp, appMode } = device();
  if (isPhoneApp) router.go("/", {}, {}, { replace: true });
  else if (appMode) router.go("login", {}, {}, { replace: true });
  else if (publicPage && hasTemplate(publicPage)) return;
  else router.go(publicPage ? "/" : "/app", {}, {}, { replace: true });
}

function impersonatedUser(): string | undefined {
  // Undefined leaves the attribute off the screens altogether. A user without an email gets empty
  // parentheses after the name.
  if (!userIsBeingImpersonated.get()) return undefined;
  const user = Account.user("profile", "emails");
  return `${fullName(user?.profile?.firstName, user?.profile?.lastName)} (${user?.emails?.[0]?.address ?? ""})`;
}
