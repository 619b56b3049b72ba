/** Everything inside an element with `data-as` also matches the named pseudo-class. */
const FORCED_STATES = [
  { state: /(?<!\\):hover\b/g, as: ':is(:hover, :where([data-as~="hover"]) *)' },
  { state: /(?<!\\):active\b/g, as: ':is(:active, :where([data-as~="press"]) *)' },
  { state: /(?<!\\):(focus-visible|focus)(?!-)\b/g, as: ':is(:$1, :where([data-as~="focus"]) :is(a, button, input))' },
]

/** Rewrites the style sheets so that a component can be shown as hovered, focused or pressed. */
export function forcePseudoStates() {
  for (const sheet of document.styleSheets) {
    for (const [index, { cssText }] of [...sheet.cssRules].entries()) {
      const widened = FORCED_STATES.reduce((text, { state, as }) => text.replace(state, as), cssText)
      if (widened === cssText || cssText.includes('data-as')) continue
      sheet.deleteRule(index)
      sheet.insertRule(widened, index)
    }
  }
}
