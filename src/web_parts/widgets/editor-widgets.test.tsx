/*
 * Drives the editor with its widgets as a user would, through clicks, keys and pastes, while a
 * fake bridge holds back the server's answers until a test gives them. A test shows an editor,
 * sometimes opens the authoring panel in it, and then answers requests one at a time, so the order
 * of the answers decides which race is played out. Results are read from three places: the screen,
 * the last request sent, and the Markdown that the document would be saved as. The first test uses
 * a bare editor without a bridge.
 */
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { Editor } from '@tiptap/core'
import { EditorContent } from '@tiptap/react'
import { expect, onTestFinished, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { SAMPLE_WIDGET } from '../../../tests/sample-widget'
import { pasteInto, testEditor } from '../../../tests/test-editor'
import { buildWidgetEnvelope } from '../../bridge/markdown/widget-envelopes'
import { type WebAnswer, webJson } from '../../bridge/web-answer'
import { documentEditorExtensions } from '../editor/extensions/document-editor-extensions'
import { markdownOf } from '../editor/markdown/lossless-markdown'
import { WebPartRoot } from '../kit/web-part-root'
import { OUT_OF_CREDITS_BILLING_LABEL, OUT_OF_CREDITS_FEATURE_COPY } from '../runtime/failures/out-of-credits'
import { EditorWidgets } from './editor-widgets'
import * as COPY from './widget-copy'

const ENVELOPE = buildWidgetEnvelope(SAMPLE_WIDGET.id)
const CREATED = webJson(201, { widget: SAMPLE_WIDGET })
/**
 * Answers the panel's read of finished runs for tests that don't look at the runs.
 */
const NO_RUNS = webJson(200, { runs: [] })

/**
 * Waits for the control, because menus and panels appear only after an answer or another press.
 * The name has to match exactly one element of that role.
 */
const press = async (name: string, role = 'button') => userEvent.click(await screen.findByRole(role, { name }))

/** The widget list is the first request, and stays pending. */
function showEditor(content: string) {
  const bridge = fakeBridge()
  const extensions = documentEditorExtensions({ placeholder: '', widgets: true })
  const editor = new Editor({ extensions, content, injectCSS: false })
  // The editor is made outside React, so unmounting the tree wouldn't destroy it.
  onTestFinished(() => editor.destroy())
  const { rerender } = render(
    <WebPartRoot>
      <EditorWidgets slug="plan">
        <EditorContent editor={editor} />
      </EditorWidgets>
    </WebPartRoot>,
  )
  return {
    editor,
    // Without an index the latest request is answered. Index 0 reaches back to the widget list,
    // the first one sent.
    answer: (answer: WebAnswer, index = -1) => bridge.answer('cortex.widgetRequest', answer, index),
    lastRequest: () => bridge.requests('cortex.widgetRequest').at(-1)?.[0],
    // Takes away the editor and its widgets but keeps the root mounted, so what unmounting sets
    // off can still show on screen.
    leave: () => rerender(<WebPartRoot>{null}</WebPartRoot>),
  }
}

/**
 * Resolves once the focus is inside the panel, so a test can type straight away. The list of
 * widgets is still unanswered then.
 */
async function openPanel(initialTab: string, runs = NO_RUNS) {
  const shown = showEditor('Before\n\nAfter')
  // "Before" fills a paragraph of size 8 (six letters and two boundaries), so position 8 is the
  // gap between the two paragraphs. The panel is an atom there, from 8 to 9.
  await act(async () => shown.editor.commands.insertContentAt(8, { type: 'widgetAuthoring', attrs: { initialTab } }))
  await shown.answer(runs)
  await waitFor(() => expect(screen.getByRole('group').contains(document.activeElement)).toBe(true))
  return shown
}

test('an envelope survives editing on a surface without widgets, and pasted markup can’t forge one', async () => {
  const editor = testEditor(`> Quote\n>\n> ${ENVELOPE}\n\nText\n${ENVELOPE}`)
  expect(editor.$nodes('widget')).toHaveLength(2)
  // The quote opens at 0 and its paragraph at 1, so its text starts at 2 and the letter lands
  // before "Quote".
  editor.commands.insertContentAt(2, 'A')
  // The id is no lower-case UUID, so the parse rule refuses the element and no widget comes of it.
  await pasteInto(editor, { html: '<div data-vemra-widget-id="x --> y"></div>' })
  expect(markdownOf(editor)).toBe(`> AQuote\n>\n> ${ENVELOPE}\n\nText\n${ENVELOPE}`)
})

test('a failed generation keeps the prompt and says why, and the widget then takes the panel’s place', async () => {
  const { editor, answer, lastRequest } = await openPanel('describe')
  // An open panel is part of the document but leaves no trace in the Markdown, so a save meanwhile
  // doesn't write it.
  expect(markdownOf(editor)).toBe('Before\n\nAfter')
  await userEvent.keyboard(' A list ')

  // One row for each way to fail: no answer, a success without a widget, a refusal in the server's
  // words, and a lack of credits. In the third, `userMessage` wins over `message`. The fourth has
  // no headline, but the billing link's label follows it.
  const failures: [WebAnswer, string][] = [
    [{ kind: 'unreachable' }, COPY.WIDGET_GENERATE_MAY_NOT_HAVE_LANDED],
    [webJson(200, {}), COPY.WIDGET_GENERATE_UNREADABLE_ANSWER],
    [webJson(400, { message: 'No.', userMessage: 'Too vague.' }), `${COPY.WIDGET_GENERATE_FAILED_HEADLINE} Too vague.`],
    [webJson(402, { error: 'out_of_credits' }), `${OUT_OF_CREDITS_FEATURE_COPY} ${OUT_OF_CREDITS_BILLING_LABEL}`],
  ]
  await press(COPY.WIDGET_AUTHORING_GENERATE_LABEL)
  // Each "Try again" sends the request that the next round answers. After four failures a fifth
  // request is pending, and that one succeeds.
  for (const [failure, sentence] of failures) {
    await answer(failure)
    expect((await screen.findByRole('alert')).textContent).toBe(sentence)
    await press(COPY.WIDGET_AUTHORING_TRY_AGAIN_LABEL)
  }
  // The prompt was typed once, before the first failure, with a space at both ends. It is sent
  // trimmed and has survived all the retries.
  expect(lastRequest()).toMatchObject({ action: 'generate', body: '{"prompt":"A list"}' })
  await answer(CREATED)
  await screen.findByTitle(SAMPLE_WIDGET.title)
  expect(markdownOf(editor)).toBe(`Before\n\n${ENVELOPE}\n\nAfter`)

  await answer(webJson(200, { widgets: [] }), 0) // A list from before the widget was made.
  // The late, empty list is merged beneath what is already held, so the new widget stays.
  // `getByTitle` throws if it has gone.
  screen.getByTitle(SAMPLE_WIDGET.title)
})

test('a press on the panel beside its field doesn’t focus the document around it', async () => {
  const { editor } = await openPanel('describe')
  await userEvent.click(screen.getByText(COPY.WIDGET_AUTHORING_TITLE))
  expect(editor.view.hasFocus()).toBe(false)
})

test('a paste holds the panel open, and is taken back if its place has gone', async () => {
  const { editor, answer, lastRequest } = await openPanel('paste')
  await userEvent.keyboard('<p>Hello</p>')
  await press(COPY.WIDGET_AUTHORING_INSERT_LABEL)
  // The insertion is still pending, so Escape must leave the panel where it is.
  await userEvent.keyboard('{Escape}')
  screen.getByRole('group')

  // Deletes the panel itself, which is the place that the widget was to take.
  await act(async () => editor.commands.deleteRange({ from: 8, to: 9 }))
  await answer(CREATED)
  // By now the server has made a record that no text refers to, so the editor asks for its
  // removal.
  await waitFor(() => expect(lastRequest()).toMatchObject({ action: 'remove', widgetId: SAMPLE_WIDGET.id }))
  await answer(webJson(200, {}))
  expect(markdownOf(editor)).toBe('Before\n\nAfter')
})

test('a run is chosen by keyboard after a failed read, and Escape cancels its insertion', async () => {
  const { editor, answer, lastRequest } = await openPanel('agent_output', webJson(500, {}))
  await press(COPY.WIDGET_AGENT_RUNS_RETRY_LABEL)
  // Any two different ids will do for the runs, and the sample widget has two at hand.
  const runs = [SAMPLE_WIDGET.id, SAMPLE_WIDGET.documentId].map((id) => ({
    id,
    name: id,
    agentLabel: 'A',
    endedAt: '',
  }))
  await answer(webJson(200, { runs }))
  const [first] = await screen.findAllByRole('radio')
  first?.focus()
  // Up from the first radio wraps round to the last, so the second run is chosen, whose id is the
  // sample's `documentId`.
  await userEvent.keyboard('{ArrowUp}{Tab}{Enter}')
  expect(lastRequest()?.body).toContain(SAMPLE_WIDGET.documentId)

  await userEvent.keyboard('{Escape}')
  await answer(CREATED)
  // Just the two paragraphs are left: the panel has closed, and the late answer puts no widget in
  // the text.
  expect(editor.state.doc.childCount).toBe(2)
})

test('a widget is made anew to the end, also for whoever closes the panel or leaves', async () => {
  const { answer, leave } = showEditor(ENVELOPE)
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  async function regenerate() {
    await press(COPY.WIDGET_MENU_ARIA_LABEL)
    await press(COPY.WIDGET_REGENERATE_LABEL, 'menuitem')
    await press(COPY.WIDGET_AUTHORING_GENERATE_LABEL)
  }
  await regenerate()
  // Closing the panel doesn't abort the request, so the answer that follows still replaces the
  // widget shown.
  await press(COPY.WIDGET_AUTHORING_CLOSE_LABEL)
  await answer(webJson(200, { widget: { ...SAMPLE_WIDGET, title: 'New' } }))
  await screen.findByTitle('New')

  await regenerate()
  leave()
  // The second request is unanswered when the editor goes. Its widget already has a place and a
  // record, so it isn't counted as lost work.
  expect(screen.queryByText(COPY.WIDGET_LEFT_WHILE_MAKING_TOAST)).toBeNull()
})

test('whoever makes a widget anew goes on at the end of its description', async () => {
  const { answer } = showEditor(ENVELOPE)
  await answer(webJson(200, { widgets: [{ ...SAMPLE_WIDGET, prompt: 'A list' }] }))
  await press(COPY.WIDGET_MENU_ARIA_LABEL)
  await press(COPY.WIDGET_REGENERATE_LABEL, 'menuitem')
  const field = await screen.findByDisplayValue('A list')
  await waitFor(() => expect(document.activeElement).toBe(field))
  await userEvent.keyboard(' for two')
  expect(field).toHaveProperty('value', 'A list for two')
})

test('a widget leaves the text only once the server no longer has it, and Undo leaves it out', async () => {
  const { editor, answer } = showEditor(`Before\n\n${ENVELOPE}`)
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  // A 500 leaves the widget in the text. A 404 means that the record is gone already, which counts
  // as removed.
  for (const [status, text] of [
    [500, `Before\n\n${ENVELOPE}`],
    [404, 'Before'],
  ] as const) {
    await press(COPY.WIDGET_MENU_ARIA_LABEL)
    await press(COPY.WIDGET_REMOVE_LABEL, 'menuitem')
    // Removing takes two requests in this order: the list is read again to see whether the widget
    // holds entries, and then the removal is sent.
    await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
    await answer(webJson(status, {}))
    await screen.findByText(status === 404 ? COPY.WIDGET_REMOVED_TOAST : COPY.WIDGET_REMOVE_FAILED_HEADLINE)
    await waitFor(() => expect(markdownOf(editor)).toBe(text))
  }
  // The removal was kept out of the history, so Undo has no step that could bring back a widget
  // without a record.
  await act(async () => editor.commands.undo())
  expect(markdownOf(editor)).toBe('Before')
})

// A list that can't be read counts as if the widget held entries, so both rows end at the
// question.
test.each([
  ['a colleague has entered something since', webJson(200, { widgets: [{ ...SAMPLE_WIDGET, hasState: true }] })],
  ['nobody can tell', webJson(500, {})],
])('removing a widget asks first if %s', async (_, now) => {
  const { answer, lastRequest } = showEditor(ENVELOPE)
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  await press(COPY.WIDGET_MENU_ARIA_LABEL)
  await press(COPY.WIDGET_REMOVE_LABEL, 'menuitem')
  await answer(now)
  await screen.findByText(COPY.WIDGET_REMOVE_CONFIRM_TITLE)
  expect(lastRequest()?.action).not.toBe('remove')
})

test('a widget that was cut in an earlier visit can be pasted, and one that was removed can’t', async () => {
  const { editor, answer } = showEditor('Before')
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  // The widget isn't in the text, but its id is in the document's list, and that is enough to let
  // it in.
  const paste = () => pasteInto(editor, { html: `<p>Text</p><div data-vemra-widget-id="${SAMPLE_WIDGET.id}"></div>` })
  await paste()
  await press(COPY.WIDGET_MENU_ARIA_LABEL)
  await press(COPY.WIDGET_REMOVE_LABEL, 'menuitem')
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  await answer(webJson(404, {}))
  await waitFor(() => expect(editor.$nodes('widget')).toHaveLength(0))
  // The list may still name the widget, but the editor has noted that its record is gone, and that
  // note comes first.
  await paste()
  expect(editor.$nodes('widget')).toHaveLength(0)
})

test('the record goes with the last copy, and a widget of another document isn’t pasted', async () => {
  const { editor, answer, lastRequest } = showEditor(`Before\n\n${ENVELOPE}\n\n${ENVELOPE}`)
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  const [menu] = await screen.findAllByRole('button', { name: COPY.WIDGET_MENU_ARIA_LABEL })
  if (menu) await userEvent.click(menu)
  await press(COPY.WIDGET_REMOVE_LABEL, 'menuitem')
  await answer(webJson(200, { widgets: [SAMPLE_WIDGET] }))
  await waitFor(() => expect(markdownOf(editor)).toBe(`Before\n\n${ENVELOPE}`))
  // While another copy stands in the text, just the node goes and the record stays.
  expect(lastRequest()?.action).not.toBe('remove')

  // A random UUID passes the parse rule, so it is the check for the document's own widgets that
  // drops it.
  await pasteInto(editor, { html: `<p>Text</p><div data-vemra-widget-id="${crypto.randomUUID()}"></div>` })
  await screen.findByText(COPY.WIDGET_PASTE_LEFT_OUT_TOAST)
  expect(editor.$nodes('widget')).toHaveLength(1)
})
