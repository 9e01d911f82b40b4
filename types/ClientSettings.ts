/** What a site tells its pages about itself. An empty address means that the thing is not offered. */
export interface ClientSettings {
  /** Names the client files that the page belongs to; empty while they are being worked on. */
  build: string;
  analyticsKey: string;
  errorsKey: string;
  supportEmailAddress: string;
  /** Shown on the contact form; pictures lie under "/images/contact-avatars/". */
  contactFormStaff: { picture: string; name: string; title: string }[];
  /** Regular expressions for e-mail addresses. */
  staffPattern: string;
  testerPattern: string;
  termsDocumentUrl: string;
  fullPrivacyPolicyUrl: string;
  /** Where the audio packages lie, with a "/" at the end. */
  audioUrl: string;
  /** Stands before the paths of static images. */
  CDN_URL: string;
  /** Address of the main site, without a "/" at the end. */
  mainSite: string;
  /** Host names by environment, for error reports: "production", "staging", "qa", "alpha", … */
  sites: Record<string, string>;
  productUrl: string;
  nativeEngineName: string;
  rightsHolder: string;
  forumUrl: string;
  /** The survey form's id follows. */
  surveyFormUrl: string;
  surveyScriptUrl: string;
  stores: { apple: string; google: string; amazon: string };
  /** `auto` finds out the visitor's system by itself. */
  downloads: { auto: string; mac: string; windows: string; linux: string };
  browserPages: { edge: string; chrome: string; firefox: string };
  /** The public report of the fault that cuts off sound on some Apple systems. */
  audioFaultUrl: string;
  webmail: {
    gmail: string;
    aol: string;
    comcast: string;
    yahoo: string;
    live: string;
    liveLabel: string;
    outlook: string;
  };
  shareDialogUrl: string;
  shareAppId: string;
}

const matchNothing = "(?!)";

export const defaultClientSettings: ClientSettings = {
  build: "",
  analyticsKey: "",
  errorsKey: "",
  supportEmailAddress: "support@example.org",
  contactFormStaff: [],
  staffPattern: matchNothing,
  testerPattern: matchNothing,
  termsDocumentUrl: "/terms-document.html",
  fullPrivacyPolicyUrl: "/privacy-policy.json",
  audioUrl: "/audio/",
  CDN_URL: "",
  mainSite: "",
  sites: {},
  productUrl: "",
  nativeEngineName: "",
  rightsHolder: "Quaver Mill",
  forumUrl: "",
  surveyFormUrl: "",
  surveyScriptUrl: "",
  stores: { apple: "", google: "", amazon: "" },
  downloads: { auto: "", mac: "", windows: "", linux: "" },
  browserPages: {
    edge: "https://www.microsoft.com/edge",
    chrome: "https://www.google.com/chrome/",
    firefox: "https://www.mozilla.org/firefox/",
  },
  audioFaultUrl: "",
  webmail: {
    gmail: "https://mail.google.com/mail/u/0/#search/",
    aol: "https://mail.aol.com/",
    comcast: "https://connect.xfinity.com/",
    yahoo: "https://mail.yahoo.com/",
    live: "https://outlook.live.com/",
    liveLabel: "Outlook Webmail",
    outlook: "https://outlook.live.com/",
  },
  shareDialogUrl: "",
  shareAppId: "",
};
