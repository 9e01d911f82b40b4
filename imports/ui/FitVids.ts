/**
 * Registers an element whose shadow style stretches the iframes slotted into it. When it is
 * connected, the width and height attributes of an iframe become the two numbers of its aspect
 * ratio; without both attributes the ratio stays 16 to 9.
 */
const style = `
  :host { display: block; }
  ::slotted(iframe) {
    width: 100%;
    max-width: 100%;
    height: auto;
    aspect-ratio: var(--w, 16) / var(--h, 9);
    border-radius: 4px;
  }
`;

/** Defines the element "fit-vids": video players in it fill the width of the text and keep their shape. */
export function defineFitVids(): void {
  // Defining a name twice throws, so a second call does nothing, as does one outside a browser.
  if (typeof customElements === "undefined" || customElements.get("fit-vids")) return;
  customElements.define(
    "fit-vids",
    class FitVids extends HTMLElement {
      constructor() {
        super();
        this.attachShadow({ mode: "open" }).innerHTML = `<style>${style}</style><slot></slot>`;
      }

      connectedCallback(): void {
        for (const frame of this.querySelectorAll<HTMLIFrameElement>("iframe[width][height]")) {
          frame.style.setProperty("--w", frame.getAttribute("width"));
          frame.style.setProperty("--h", frame.getAttribute("height"));
          frame.removeAttribute("width");
          frame.removeAttribute("height");
        }
      }
    },
  );
}
