/*
 * Renders texts through the widget text component and the Markdown component, and checks what a
 * reader ends up seeing. Where a text needs widget records or a picture, the test first renders,
 * then answers the pending bridge request by its name, then waits for the result. The remaining
 * tests need no answer and check the output at once.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { SAMPLE_WIDGET } from '../../../tests/sample-widget'
import { cortexDocumentSchema } from '../../bridge/cortex/cortex-document'
import { buildWidgetEnvelope } from '../../bridge/markdown/widget-envelopes'
import { webJson } from '../../bridge/web-answer'
import { READ_ONLY_EMPTY_TITLE } from '../editor/viewer/reader-copy'
import { WIDGET_ERROR_TEXT } from '../widgets/widget-copy'
import { Markdown } from './markdown'
import { footnoteNumbers } from './shared-definitions'
import { WebWidgetText } from './web-widget-text'

const OTHER_ID = '99999999-9999-4999-8999-999999999999'
const ENVELOPE = buildWidgetEnvelope(SAMPLE_WIDGET.id)

/**
 * The parsed document gets the plain `reader` object back, so the component receives exactly these
 * fields, including a `renderStamp` of null.
 */
function textOf(contentMarkdown: string) {
  const fields = { slug: 'plan', title: 'Plan', updatedAt: 'v1' }
  const reader = { ...fields, id: 'd1', contentMarkdown, hasOriginal: false, renderStamp: null }
  const document = cortexDocumentSchema.parse({ ...fields, viewerKind: 'text', body: { kind: 'markdown' }, reader })
  return <WebWidgetText document={{ ...document, reader }} workspaceId="w" />
}

test('widgets run between the prose without a menu, and one without a record fails alone', async () => {
  const bridge = fakeBridge()
  // The text holds three envelopes: two in the prose and one inside a code fence. Only the first
  // two may become figures; the fenced one must stay readable as text, which is checked further
  // down.
  render(textOf(`Before\n${ENVELOPE}\n${buildWidgetEnvelope(OTHER_ID)}\n\n\`\`\`\n${ENVELOPE}\n\`\`\``))
  expect(screen.getAllByRole('figure')).toHaveLength(2)
  expect(screen.queryByText(WIDGET_ERROR_TEXT)).toBeNull()

  // The answer holds a record for one of the two widgets. That one gets its sandboxed frame, while
  // the other shows the error text. `getByText` throws unless exactly one element matches, so a
  // second error would fail the test too.
  await bridge.answer('cortex.widgetRequest', webJson(200, { widgets: [SAMPLE_WIDGET] }))
  expect((await screen.findByTitle(SAMPLE_WIDGET.title)).getAttribute('sandbox')).toBe('allow-scripts')
  screen.getByText(WIDGET_ERROR_TEXT)
  screen.getByText('Before')
  screen.getByText(ENVELOPE)
  expect(screen.queryByRole('button')).toBeNull()
})

test('a fresh text with a new widget reads the records again', async () => {
  const bridge = fakeBridge()
  const { rerender } = render(textOf(buildWidgetEnvelope(OTHER_ID)))
  await bridge.answer('cortex.widgetRequest', webJson(200, { widgets: [] }))
  // The first answer held no widgets, so the title awaited below can only come from a second read
  // of the records.
  rerender(textOf(ENVELOPE))
  await bridge.answer('cortex.widgetRequest', webJson(200, { widgets: [SAMPLE_WIDGET] }))
  await screen.findByTitle(SAMPLE_WIDGET.title)
})

test('a picture that cannot be read says so', async () => {
  const bridge = fakeBridge()
  render(textOf(`![The stage](/api/attachments/images/doc/${OTHER_ID}/${OTHER_ID}.png)`))
  await bridge.answer('cortex.picture', { status: 'unavailable', retryAfterMs: null })
  await screen.findByText('Image not shown: The stage')
})

test('a blank text says so', () => {
  render(textOf(' \n'))
  screen.getByText(READ_ONLY_EMPTY_TITLE)
})

test.each(['default', 'document'] as const)('the %s variant loads and runs nothing from outside', (variant) => {
  // Three ways to reach outside: a Markdown picture, a script link and raw HTML. None may leave an
  // `img` or `a` element, and the blocked picture is named by its address in the text.
  const text = '![a](https://spy.example/a.png) [run](javascript:alert(1)) <img src="https://spy.example/b.png">'
  const { container } = render(<Markdown variant={variant}>{text}</Markdown>)
  expect(container.querySelector('img, a')).toBeNull()
  expect(container.textContent).toContain('Image not shown: https://spy.example/a.png')
})

test('links can be left as text, while chips stay chips', () => {
  const text = `[site](https://a.example) [@Priya](mention:${OTHER_ID}) [Plan](page:nothing)`
  const { container, rerender } = render(<Markdown variant="document">{text}</Markdown>)
  screen.getByRole('link', { name: 'site' })
  // Only the first of the three is an ordinary link. With `renderLinksAsText` it becomes plain
  // text, while the mention keeps its label and the page chip reads "Linked page" instead of
  // "Plan".
  rerender(
    <Markdown variant="document" renderLinksAsText>
      {text}
    </Markdown>,
  )
  expect(screen.queryByRole('link')).toBeNull()
  expect(container.textContent).toBe('site @Priya Linked page')
})

test('a footnote whose label is no valid address part is still a footnote', () => {
  // "%ff" is not valid UTF-8 when percent-decoded, so `decodeURIComponent` would throw on this
  // label. The number shown is 1, from the order of first use, and not the 5 in the label.
  const text = 'Measured[^5%ff].\n\n[^5%ff]: In the hall.'
  const { container } = render(
    <Markdown variant="document" footnotes={footnoteNumbers([text])}>
      {text}
    </Markdown>,
  )
  expect(container.querySelector('sup')?.textContent).toBe('1')
})
