/*
 * Shows a widget's code in a drawer, one language at a time, and lets it be edited when a save
 * callback is given. `draft` decides the mode: null shows the stored widget in the read pane,
 * anything else shows the draft in the edit pane. All three languages share one draft, so
 * switching tabs loses nothing and a save sends them together. Cancelling and closing both go
 * through `leaveEditing`, which asks before it drops changes.
 */
import { useId, useState } from 'react'
import type { WidgetCode } from '../../../bridge/cortex/cortex-widget'
import { findWidgetExternalRefs } from '../../../bridge/widgets/external-refs'
import { Button } from '../../../renderer/shared/controls/button'
import { SegmentedTabs } from '../../../renderer/shared/controls/segmented-tabs'
import { useLeaveCheck } from '../../../renderer/shared/navigation/leave-guard'
import { writeToClipboard } from '../../../renderer/shared/write-to-clipboard'
import type { WidgetOutcome } from '../../editor/dialect/cortex-widgets'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { Drawer, DrawerHeader } from '../../kit/overlays/drawer'
import { useToast } from '../../kit/overlays/toasts'
import { WidgetGlyph } from '../block/widget-shell'
import * as COPY from '../widget-copy'
import { WidgetCodeEditPane, WidgetCodeReadPane } from './widget-code-panes'

/**
 * The ids are also the field names of WidgetCode, by which the text is looked up and the draft
 * compared.
 */
const TABS = [
  { id: 'html', label: 'HTML' },
  { id: 'css', label: 'CSS' },
  { id: 'js', label: 'JavaScript' },
] as const

const DISCARD_QUESTION = {
  title: COPY.WIDGET_CODE_DISCARD_CONFIRM_TITLE,
  description: COPY.WIDGET_CODE_DISCARD_CONFIRM_DESCRIPTION,
  confirmLabel: COPY.WIDGET_CODE_DISCARD_CONFIRM_LABEL,
  tone: 'danger',
} as const

/** Makes each button 44 px to press, without making it look larger. */
const LARGE_TARGETS = '[&_button]:relative [&_button]:after:absolute [&_button]:after:-inset-1.75'

type WidgetCodeDrawerProps = {
  readonly widget: WidgetCode
  readonly open: boolean
  readonly onClose: () => void
  /** Without it the code can only be read and copied. */
  readonly onSaveCode?: (code: WidgetCode) => Promise<WidgetOutcome>
}

export function WidgetCodeDrawer({ widget, open, onClose, onSaveCode }: WidgetCodeDrawerProps) {
  const id = useId()
  const confirm = useConfirm()
  const { showToast } = useToast()
  const [tab, setTab] = useState<(typeof TABS)[number]>(TABS[0])
  /** Null while reading. */
  const [draft, setDraft] = useState<WidgetCode | null>(null)
  const [saving, setSaving] = useState(false)
  const [saveError, setSaveError] = useState<string | null>(null)
  // This is what the panes show and what Copy takes, so copying while editing copies the unsaved
  // text of the current tab.
  const text = (draft ?? widget)[tab.id]
  // Compares contents and not keystrokes: "a" changed to "ab" and back to "a" is clean again, and
  // leaves without a question.
  const isDirty = draft !== null && TABS.some((buffer) => draft[buffer.id] !== widget[buffer.id])
  useLeaveCheck(isDirty, () => showToast({ message: COPY.WIDGET_CODE_SAVE_OR_DISCARD_TOAST }))

  async function copy() {
    try {
      await writeToClipboard(text)
      showToast({ message: COPY.WIDGET_CODE_COPIED_TOAST, tone: 'success' })
    } catch {
      showToast({ message: COPY.WIDGET_CODE_COPY_FAILED_TOAST, tone: 'error' })
    }
  }

  async function leaveEditing(afterwards?: () => void) {
    // Nothing may drop the draft while its save is under way, since a failed save needs it for
    // another try.
    if (saving || (isDirty && !(await confirm(DISCARD_QUESTION)))) return
    setDraft(null)
    setSaveError(null)
    // Closing the drawer comes last, and is skipped if the person chooses to keep the changes.
    afterwards?.()
  }

  async function save(code: WidgetCode) {
    // Code with external references is stopped here, before any request. Only the first finding is
    // shown, and a clean result clears the message of an earlier attempt.
    const [violation] = findWidgetExternalRefs(code)
    setSaveError(violation?.message ?? null)
    if (violation) return

    setSaving(true)
    // A rejected promise becomes null, so that `saving` is reset in any case and the failure is
    // shown below.
    const outcome = await onSaveCode?.(code).catch(() => null)
    setSaving(false)
    // An empty message falls back to the general one as well. The draft stays open for another
    // attempt.
    if (!outcome?.ok) return setSaveError(outcome?.message || COPY.WIDGET_CODE_SAVE_FAILED_MESSAGE)
    // The read pane takes over again, and it shows the `widget` prop, so the saved text appears
    // once the owner passes in the new record.
    setDraft(null)
    showToast({ message: COPY.WIDGET_CODE_SAVED_TOAST, tone: 'success' })
  }

  const title = (
    <span className="flex items-center gap-2">
      <WidgetGlyph />
      {COPY.WIDGET_CODE_DRAWER_TITLE}
    </span>
  )
  // Copies just the three code fields, because the widget that is passed in may be a full record
  // with more on it.
  const edit = () => setDraft({ html: widget.html, css: widget.css, js: widget.js })
  // Edit goes away while there is a draft and mounts anew afterwards, so its autoFocus picks up
  // the focus that the vanished textarea had.
  const actions = (
    <>
      {onSaveCode && !draft && <HeaderButton autoFocus label={COPY.WIDGET_CODE_EDIT_LABEL} onPress={edit} />}
      <HeaderButton label={COPY.WIDGET_CODE_COPY_LABEL} onPress={copy} />
    </>
  )

  // The read pane is keyed by tab and so starts each language at the top. The edit pane has no key
  // and keeps its textarea across tabs.
  return (
    <Drawer
      open={open}
      dismissible={!saving}
      ariaLabel={COPY.WIDGET_CODE_DRAWER_TITLE}
      onClose={() => leaveEditing(onClose)}
    >
      <div className={LARGE_TARGETS}>
        <DrawerHeader title={title} actions={actions} />
      </div>
      <SegmentedTabs
        tabs={TABS}
        activeId={tab.id}
        onChange={(chosen) => setTab(TABS.find((candidate) => candidate.id === chosen) ?? tab)}
        ariaLabel={COPY.WIDGET_CODE_DRAWER_TITLE}
        tabDomId={(buffer) => `${id}-${buffer}`}
        panelDomId={() => `${id}-panel`}
        appearance="underline"
        roves={false}
        className="shrink-0 px-5"
      />
      <div
        role="tabpanel"
        id={`${id}-panel`}
        aria-labelledby={`${id}-${tab.id}`}
        className="flex min-h-0 grow flex-col"
      >
        {draft ? (
          <WidgetCodeEditPane
            {...{ text, saving, saveError }}
            tabLabel={tab.label}
            buffer={tab.id}
            onChange={(changed) => setDraft({ ...draft, [tab.id]: changed })}
            onSave={() => save(draft)}
            onCancel={() => leaveEditing()}
          />
        ) : (
          <WidgetCodeReadPane key={tab.id} text={text} language={tab.id} />
        )}
      </div>
    </Drawer>
  )
}

type HeaderButtonProps = { readonly label: string; readonly onPress: () => void; readonly autoFocus?: boolean }

function HeaderButton({ label, onPress, autoFocus }: HeaderButtonProps) {
  return (
    <Button variant="secondary" size="bar" autoFocus={autoFocus} onClick={onPress}>
      {label}
    </Button>
  )
}
