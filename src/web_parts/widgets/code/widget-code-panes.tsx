/*
 * Holds the two bodies of the code drawer: a numbered, read-only listing with its comments muted,
 * and a textarea with Cancel and Save. Neither keeps any state of its own. The text comes in from
 * the owner, and edits and button presses go back out through callbacks.
 */
import { useMemo } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { cx } from '../../../renderer/shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { FormError } from '../../../renderer/shared/fields/form-error'
import { DrawerFooter } from '../../kit/overlays/drawer'
import * as COPY from '../widget-copy'
import { type CodeLanguage, tokenizeCodeLines } from './tokenize-code-lines'

/**
 * Shared by both panes, so that the code keeps its type size and tab width when editing starts.
 */
export const CODE_TYPE_CLASS = 'font-mono text-[0.8125rem]/5! [font-variant-ligatures:none] [tab-size:2]'

/**
 * Each line is a row of its own, so a long line wraps beside its number. The text "a", an empty
 * line and "b" give rows 1 to 3, of which the second has no segments and gets its height from the
 * number. Numbers can't be selected, which keeps them out of copied code.
 */
export function WidgetCodeReadPane({ text, language }: { readonly text: string; readonly language: CodeLanguage }) {
  // Splitting goes through the whole text, so it is repeated only when the text or the language
  // changes.
  const lines = useMemo(() => tokenizeCodeLines(text, language), [text, language])
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls long code from here.
    <div tabIndex={0} className={cx(CODE_TYPE_CLASS, 'min-h-0 grow overflow-auto py-4 pr-5 -outline-offset-2')}>
      {lines.map((segments, line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its number.
        <div key={line} className="flex gap-4">
          <span aria-hidden className="w-11 shrink-0 select-none text-right text-muted">
            {line + 1}
          </span>
          <code className="min-w-0 select-text whitespace-pre-wrap wrap-anywhere">
            {segments.map(({ text, isComment }, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a line's segments never move.
              <span key={at} data-comment={isComment || undefined} className="data-comment:text-muted">
                {text}
              </span>
            ))}
          </code>
        </div>
      ))}
    </div>
  )
}

type WidgetCodeEditPaneProps = {
  readonly tabLabel: string
  readonly buffer: CodeLanguage
  readonly text: string
  readonly onChange: (text: string) => void
  /**
   * Locks the textarea and Cancel, so that the text on screen stays the text that was sent.
   */
  readonly saving: boolean
  /**
   * Null when there is nothing to report.
   */
  readonly saveError: string | null
  readonly onSave: () => void
  readonly onCancel: () => void
}

/**
 * The textarea is controlled: what is typed appears only once the owner has passed it back as
 * `text`.
 */
export function WidgetCodeEditPane(props: WidgetCodeEditPaneProps) {
  const { tabLabel, buffer, text, onChange, saving, saveError, onSave, onCancel } = props
  return (
    <>
      <div className="flex min-h-0 grow flex-col gap-3 px-5 py-4">
        <textarea
          // biome-ignore lint/a11y/noAutofocus: it takes over from the Edit button, which has just gone.
          autoFocus
          name={buffer}
          aria-label={COPY.widgetCodeFieldLabel(tabLabel)}
          value={text}
          spellCheck={false}
          disabled={saving}
          onChange={(event) => onChange(event.target.value)}
          className={cx(UNPADDED_FIELD_CLASS, CODE_TYPE_CLASS, 'grow resize-none p-3')}
        />
        {saveError && <FormError>{saveError}</FormError>}
      </div>
      <DrawerFooter>
        <Button variant="secondary" size="form" disabled={saving} onClick={onCancel}>
          {COPY.WIDGET_CODE_CANCEL_LABEL}
        </Button>
        <Button size="form" busy={saving} onClick={onSave}>
          {saving ? COPY.WIDGET_CODE_SAVING_LABEL : COPY.WIDGET_CODE_SAVE_LABEL}
        </Button>
      </DrawerFooter>
    </>
  )
}
