// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { composeWidgetSrcdoc } from './compose-widget-srcdoc'

test('nothing in a widget’s CSS, script or state ends its element early', () => {
  // Mixed case checks that closing tags are found however they are written. The `<i>` would turn
  // up as an element of the body if anything ended early.
  const text = '</script></STYLE><i></i><!--<script>'
  const widget = { widgetId: 'w', html: '<b></b>', css: `/*${text}*/`, js: `return "${text}"`, state: text, data: null }
  const page = new DOMParser().parseFromString(composeWidgetSrcdoc(widget), 'text/html')
  expect([...page.body.children].map(({ localName }) => localName)).toEqual(['b', 'script', 'script'])
  // Running the script shows that the escapes change its source but not the string's value.
  expect(new Function(page.body.lastElementChild?.textContent ?? '')()).toBe(text)
})
