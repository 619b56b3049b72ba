/** What counts as being under the pointer or the keyboard: everything inside an element that carries `data-as`. */
const PRETENDED = [
  { state: /(?<!\\):hover\b/g, as: ':is(:hover, :where([data-as~="hover"]) *)' },
  { state: /(?<!\\):active\b/g, as: ':is(:active, :where([data-as~="press"]) *)' },
  { state: /(?<!\\):(focus-visible|focus)(?!-)\b/g, as: ':is(:$1, :where([data-as~="focus"]) :is(a, button, input))' },
]

/** Lets a piece stand still as if it were hovered, focused or pressed, by the page's own rules. */
export function forcePseudoStates() {
  for (const sheet of document.styleSheets) {
    for (const [place, { cssText }] of [...sheet.cssRules].entries()) {
      const widened = PRETENDED.reduce((text, { state, as }) => text.replace(state, as), cssText)
      if (widened === cssText || cssText.includes('data-as')) continue
      sheet.deleteRule(place)
      sheet.insertRule(widened, place)
    }
  }
}
