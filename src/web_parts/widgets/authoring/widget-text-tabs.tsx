/*
 * Two forms with a text area each: one sends a prompt to a generator, the other checks pasted HTML
 * and hands it to an insert handler. Both run their request through `useAttempt`, whose pending
 * flag and error go on to `AttemptFooter`, and both lock the text area meanwhile, so that the text
 * on show stays the text that was sent. Only the paste form tells its parent when it is busy,
 * since its request takes no abort signal.
 */
import { useState } from 'react'
import { WIDGET_PROMPT_MAX_CHARS } from '../../../bridge/cortex/cortex-widget'
import { preparePastedWidgetHtml } from '../../../bridge/widgets/prepare-pasted-widget-html'
import { cx } from '../../../renderer/shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import type { WidgetOutcome } from '../../editor/dialect/cortex-widgets'
import { CODE_TYPE_CLASS } from '../code/widget-code-panes'
import * as COPY from '../widget-copy'
import { AttemptFooter } from './attempt-footer'
import { useAttempt } from './use-attempt'

const TEXT_AREA_CLASS = cx(UNPADDED_FIELD_CLASS, 'w-full resize-none px-3 py-2')

export type Generate = (prompt: string, signal: AbortSignal) => Promise<WidgetOutcome>
export type InsertHtml = (html: string) => Promise<WidgetOutcome>

type WidgetDescribeTabProps = { readonly initialPrompt?: string; readonly onGenerate: Generate }

export function WidgetDescribeTab({ initialPrompt = '', onGenerate }: WidgetDescribeTabProps) {
  // Read on the first render only: a later `initialPrompt` doesn't replace what has been typed.
  const [text, setText] = useState(initialPrompt)
  const { pending, error, start } = useAttempt()
  // Three spaces count as 3 in the counter, which goes by the untrimmed text, but leave nothing to
  // send, so the button stays off.
  const prompt = text.trim()
  const idleLabel = error ? COPY.WIDGET_AUTHORING_TRY_AGAIN_LABEL : COPY.WIDGET_AUTHORING_GENERATE_LABEL
  return (
    <>
      <textarea
        rows={4}
        aria-label={COPY.WIDGET_AUTHORING_PROMPT_LABEL}
        placeholder={COPY.WIDGET_AUTHORING_PROMPT_PLACEHOLDER}
        maxLength={WIDGET_PROMPT_MAX_CHARS}
        value={text}
        disabled={pending}
        onChange={(event) => setText(event.target.value)}
        className={TEXT_AREA_CLASS}
      />
      <AttemptFooter
        {...{ pending, error }}
        label={pending ? COPY.WIDGET_AUTHORING_GENERATING_LABEL : idleLabel}
        disabled={prompt === ''}
        onStart={() => start((signal) => onGenerate(prompt, signal))}
      >
        <span className="text-muted tabular-nums type-caption">{`${text.length} / ${WIDGET_PROMPT_MAX_CHARS}`}</span>
      </AttemptFooter>
    </>
  )
}

type WidgetPasteTabProps = { readonly onInsert: InsertHtml; readonly onPendingChange: (busy: boolean) => void }

export function WidgetPasteTab({ onInsert, onPendingChange }: WidgetPasteTabProps) {
  const [text, setText] = useState('')
  const { pending, error, setError, start } = useAttempt()

  async function insert() {
    const prepared = preparePastedWidgetHtml(text)
    // Refused before `start`, so no request goes out and the panel can still be closed.
    if (!prepared.ok) return setError(prepared.message)
    onPendingChange(true)
    // Only a falsy result lets go of the panel. After a truthy one the flag stays set, so the
    // panel can't be closed by hand.
    if (!(await start(() => onInsert(prepared.html)))) onPendingChange(false)
  }

  return (
    <>
      <textarea
        rows={8}
        aria-label={COPY.WIDGET_AUTHORING_TEXTAREA_LABEL}
        placeholder={COPY.WIDGET_AUTHORING_PASTE_PLACEHOLDER}
        spellCheck={false}
        value={text}
        disabled={pending}
        onChange={(event) => setText(event.target.value)}
        className={cx(TEXT_AREA_CLASS, CODE_TYPE_CLASS)}
      />
      <AttemptFooter {...{ pending, error }} disabled={text.trim() === ''} onStart={insert} />
    </>
  )
}
