/*
 * Registers components under string names, by which routes, dialogs and containers open them
 * without importing them. It has to run before the first render, because code such as the
 * application container asks whether a name exists while rendering. Plain entries are bundled with
 * this module; lazy ones are fetched through a dynamic import when needed.
 */
import { defineLazyTemplate, defineTemplate } from "../platform/views";
import { AppContainer } from "./views/appContainer/AppContainer";
import {
  BandSettingsModal,
  EditorSettingsModal,
  SectionSettingsModal,
} from "./views/appContainer/SettingsModals";
import { SidePageLayout } from "./views/appContainer/SidePageLayout";
import { SidePanel } from "./views/appContainer/SidePanel";
import { AppEntryPage } from "./views/appEntry/AppEntryPage";
import { CodeForm } from "./views/appEntry/CodeForm";
import { DesktopLogin, DesktopSSOComplete } from "./views/appEntry/DesktopPages";
import { EmailPasswordForm } from "./views/appEntry/EmailPasswordForm";
import { ForgotPasswordForm } from "./views/appEntry/ForgotPasswordForm";
import { ForgotPasswordSent } from "./views/appEntry/ForgotPasswordSent";
import { NameForm } from "./views/appEntry/NameForm";
import { ResetPasswordForm } from "./views/appEntry/ResetPasswordForm";
import { SignupFinishPage, SignupVerifyPage } from "./views/appEntry/SignupPages";
import { IndexPage } from "./views/index/IndexPage";
import { IndexPageMenu } from "./views/index/IndexPageMenu";
import { LandingPage } from "./views/landing/LandingPage";
import { PrivacyPage, TermsPage } from "./views/legal/LegalPages";
import { PolicyModal } from "./views/legal/PolicyModal";
import { NotFound } from "./views/public/NotFound";

/** Everything that is opened by its name. */
export function defineTemplates(): void {
  // The strings are the contract: a component can be renamed freely, but a changed name must be
  // changed wherever it is opened.
  defineTemplate("landingPage", LandingPage);
  defineTemplate("notFound", NotFound);
  // Opened by the global click handler, which passes the policy to show.
  defineTemplate("policyModal", PolicyModal);
  defineTemplate("privacyPage", PrivacyPage);
  defineTemplate("termsPage", TermsPage);
  // The dynamic import lets the bundler put this text in a chunk of its own.
  defineLazyTemplate("privacyPolicy", () => import("./views/legal/PrivacyPolicy"));

  defineTemplate("appEntryPage", AppEntryPage);
  defineTemplate("appEntryEmailPasswordForm", EmailPasswordForm);
  defineTemplate("appEntryCodeForm", CodeForm);
  defineTemplate("appEntryNameForm", NameForm);
  defineTemplate("forgotPasswordForm", ForgotPasswordForm);
  defineTemplate("forgotPasswordSent", ForgotPasswordSent);
  defineTemplate("resetPasswordForm", ResetPasswordForm);
  defineTemplate("desktopLogin", DesktopLogin);
  defineTemplate("desktopSSOComplete", DesktopSSOComplete);
  defineTemplate("signupVerifyPage", SignupVerifyPage);
  defineTemplate("signupFinishPage", SignupFinishPage);

  // The application container draws "indexPage", "musicPage" and "sidePageLayout" by exactly these
  // names.
  defineTemplate("appContainer", AppContainer);
  defineTemplate("sidePageLayout", SidePageLayout);
  defineTemplate("sidePanel", SidePanel);
  defineTemplate("bandSettingsModal", BandSettingsModal);
  defineTemplate("editorSettingsModal", EditorSettingsModal);
  defineTemplate("sectionSettingsModal", SectionSettingsModal);
  defineTemplate("indexPage", IndexPage);
  defineTemplate("indexPageMenu", IndexPageMenu);
  // The name exists only in development; a production build drops this branch and its import.
  if (import.meta.env.DEV) defineLazyTemplate("widgetsPage", () => import("./dev/Widgets"));
  // The container first draws this page when the music screen is first shown, so visitors who stay
  // in the library need not load its code.
  defineLazyTemplate("musicPage", () => import("./views/music/MusicPage"));
}
