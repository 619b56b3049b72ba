// The widgets that the local platform "generates". Their markup holds no script: that would run before `vemra` exists.
import type { WidgetCode, WidgetView } from '../../../src/bridge/cortex/cortex-widget'

/**
 * With `dataSource` null, the store takes no snapshot for the widget.
 */
export type WidgetTemplate = WidgetCode & Pick<WidgetView, 'title' | 'dataSource'>

/**
 * Each template puts this before its own rules, so a later rule of equal weight wins: the
 * calculator's `main` has a gap of 20px, not 12px. The `color-scheme` on `:root` is what lets
 * `light-dark()` follow the reader's setting.
 */
const BASE_CSS = `/* Type and colours */
:root { color-scheme: light dark; }
body { font: 14px/21px system-ui, sans-serif; color: light-dark(#122219, #f4f5f4); }
main { display: grid; gap: 12px; padding: 16px 20px 20px; }
header { display: flex; justify-content: space-between; align-items: baseline; gap: 16px; }
h1 { margin: 0; font-size: 15px; font-weight: 600; }
small { font-size: 12px; color: light-dark(#5f625f, #9aa19c); font-variant-numeric: tabular-nums; }
:focus-visible { outline: 2px solid light-dark(#0e5241, #7fd3b9); outline-offset: 2px; }
`

/**
 * The ids of the checkboxes are also what gets saved in `ticked`, so renaming one loses its saved
 * tick. Each change saves the whole list, not just the box that changed. The last `render()` is
 * needed because setting `checked` from a script fires no `change` event. With `meter` and
 * `calibrator` saved, it shows "2 of 5" and a bar of 40%.
 */
const CHECKLIST_TEMPLATE: WidgetTemplate = {
  title: 'Packing list',
  dataSource: null,
  html: `<main>
  <header><h1>Packing list</h1><small id="count"></small></header>
  <div class="track"><div id="bar"></div></div>
  <div>
    <label><input type="checkbox" id="meter"> Sound level meter</label>
    <label><input type="checkbox" id="calibrator"> Calibrator and spare batteries</label>
    <label><input type="checkbox" id="speaker"> Loudspeaker and amplifier</label>
    <label><input type="checkbox" id="tripods"> Two tripods</label>
    <label><input type="checkbox" id="plan"> Printed floor plan</label>
  </div>
</main>`,
  css: `${BASE_CSS}
.track { height: 4px; border-radius: 2px; background: light-dark(#e2e6e3, #2a2f2c); }
#bar { height: 100%; border-radius: inherit; background: light-dark(#0e5241, #7fd3b9); }
label { display: flex; align-items: center; gap: 10px; padding: 5px 0; }
label:has(:checked) { color: light-dark(#5f625f, #9aa19c); text-decoration: line-through; }
input { width: 16px; height: 16px; margin: 0; accent-color: light-dark(#0e5241, #7fd3b9); }`,
  js: `const boxes = [...document.querySelectorAll('input')]
const ticked = () => boxes.filter((box) => box.checked).map((box) => box.id)

function render() {
  document.getElementById('count').textContent = ticked().length + ' of ' + boxes.length
  document.getElementById('bar').style.width = (100 * ticked().length) / boxes.length + '%'
}

// The state is null until somebody has ticked something.
for (const box of boxes) {
  box.checked = vemra.state?.ticked?.includes(box.id) ?? false
  box.onchange = () => {
    render()
    vemra.saveState({ ticked: ticked() })
  }
}
render()`,
}

/**
 * Bars are scaled to the busiest day, which gets 110px of the chart's 156px and leaves room for
 * the count and the label. With 27 as the most, 14 runs give a bar of about 57px. The 1 in
 * `Math.max` prevents a division by zero when no day has runs, and gives a finite result for an
 * empty list. `render` replaces all the columns, so it serves both the first drawing and each
 * refresh. The last column has its own colour because the last day is today.
 */
const ACTIVITY_TEMPLATE: WidgetTemplate = {
  title: 'Agent activity',
  dataSource: 'agent_activity',
  html: `<main>
  <header><h1>Agent runs, last 7 days</h1><small id="total"></small></header>
  <div id="chart"></div>
</main>`,
  css: `${BASE_CSS}
#chart { display: flex; align-items: end; gap: 12px; height: 156px; }
#chart div { display: grid; flex: 1; gap: 2px; text-align: center; }
#chart i { border-radius: 3px 3px 0 0; background: #6fa08c; }
#chart div:last-child i { background: light-dark(#0e5241, #7fd3b9); }`,
  js: `const element = (tag, textContent = '') => Object.assign(document.createElement(tag), { textContent })

function render({ days }) {
  const most = Math.max(1, ...days.map((day) => day.runs))
  const columns = days.map(({ label, runs }) => {
    const column = element('div')
    const bar = element('i')
    bar.style.height = (110 * runs) / most + 'px'
    column.append(element('small', runs), bar, element('small', label))
    return column
  })
  document.getElementById('chart').replaceChildren(...columns)
  document.getElementById('total').textContent = days.reduce((sum, day) => sum + day.runs, 0) + ' runs'
}

render(vemra.data ?? { days: [] })
vemra.onData(render) // After each Refresh.`,
}

/**
 * The starting values give 0.161 × 1200 / 160 = 1.2075, shown as "1.21 s". An empty or zero
 * absorption makes the quotient infinite or NaN, and a dash is shown instead. Inputs hand back
 * strings, so the saved state holds strings after the first edit, while the seeded state holds
 * numbers; the arithmetic accepts both. A field that was saved empty stays empty, since `??` falls
 * back only on null and undefined.
 */
const CALCULATOR_TEMPLATE: WidgetTemplate = {
  title: 'Reverberation time',
  dataSource: null,
  html: `<main>
  <label><small>Volume in m³</small><input id="volume" type="number" min="1"></label>
  <label><small>Absorption in m²</small><input id="area" type="number" min="1"></label>
  <label><small>Reverberation time</small><output id="time"></output></label>
</main>`,
  css: `${BASE_CSS}
main { grid-template-columns: repeat(3, minmax(0, 160px)); gap: 20px; }
label { display: grid; gap: 4px; }
input { min-width: 0; padding: 7px 10px; border: 1px solid light-dark(#c9cfcb, #2a2f2c); border-radius: 6px; font: inherit; }
output { font-size: 28px; font-weight: 500; line-height: 37px; color: light-dark(#0e5241, #7fd3b9); }`,
  js: `const field = (id) => document.getElementById(id)

// Sabine's formula
function render() {
  const seconds = (0.161 * field('volume').value) / field('area').value
  field('time').value = Number.isFinite(seconds) ? seconds.toFixed(2) + ' s' : '–'
}

for (const [id, value] of Object.entries({ volume: 1200, area: 160 })) {
  field(id).value = vemra.state?.[id] ?? value
  field(id).oninput = () => {
    render()
    vemra.saveState({ volume: field('volume').value, area: field('area').value })
  }
}
render()`,
}

/** Picks by the prompt's words. Anything else gets the checklist. */
export function templateFor(prompt: string): WidgetTemplate {
  // This test comes first, so a prompt with both "chart" and "formula" gets the chart. Parts of
  // words count too, in either case: "Agents" matches through "agent".
  if (/chart|graph|activity|agent/i.test(prompt)) return ACTIVITY_TEMPLATE
  // The stem "calculat" covers "calculate" as well as "calculator".
  return /calculat|reverb|formula/i.test(prompt) ? CALCULATOR_TEMPLATE : CHECKLIST_TEMPLATE
}

/** A run's output: its name over a few figures. */
export function figuresTemplate(title: string, figures: Readonly<Record<string, string>>): WidgetTemplate {
  // The figures appear in the order in which the record lists them, so "Found" stands before
  // "Worth a bid".
  const items = Object.entries(figures).map(
    ([name, value]) => `<div><dt><small>${name}</small></dt><dd>${value}</dd></div>`,
  )
  // The values are written into the markup once. With no data source and no script, nothing
  // changes them later.
  return {
    title,
    dataSource: null,
    html: `<main>\n  <h1>${title}</h1>\n  <dl>\n    ${items.join('\n    ')}\n  </dl>\n</main>`,
    css: `${BASE_CSS}
dl { display: flex; gap: 12px; margin: 0; }
dl div { flex: 1; padding: 10px 14px; border-radius: 8px; background: light-dark(#f5f6f5, #191c1a); }
dd { margin: 0; font-size: 24px; font-weight: 500; line-height: 32px; }`,
    js: '',
  }
}
