/*
 * Chooses what to draw where a widget stands: a placeholder when there is no record, the authoring
 * panel during regeneration, or else the live widget, with its code drawer when that is open. A
 * single `opened` state holds at most one of the two panels, so code and regeneration never show
 * together. The work itself is passed in as callbacks, and the panels report back through `close`,
 * which also looks after the focus.
 */
import { useEffect, useRef, useState } from 'react'
import type { WidgetCode, WidgetView } from '../../../bridge/cortex/cortex-widget'
import type { WidgetOutcome } from '../../editor/dialect/cortex-widgets'
import { useToast } from '../../kit/overlays/toasts'
import { WidgetAuthoringPanel } from '../authoring/widget-authoring-panel'
import { WidgetCodeDrawer } from '../code/widget-code-drawer'
import { WIDGET_CODE_GONE_TOAST } from '../widget-copy'
import { LiveWidget } from './live-widget'
import { lastWidgetHeight } from './use-widget-frame'
import { widgetCodeKey } from './widget-code-key'
import { WidgetError, WidgetShell, WidgetSkeleton } from './widget-shell'

type WidgetBlockProps = {
  readonly widgetId: string
  readonly widget: WidgetView | undefined
  /** The records are still on their way. */
  readonly loading?: boolean
  readonly slug: string
  readonly onRemove?: () => Promise<void>
  readonly onStateSaved?: () => void
  readonly onSaveCode?: (code: WidgetCode) => Promise<WidgetOutcome>
  readonly onRegenerate?: (prompt: string, signal: AbortSignal) => Promise<WidgetOutcome>
}

/** What stands in a widget's place in a document. It offers only the actions that it is given. */
export function WidgetBlock(props: WidgetBlockProps) {
  const { widgetId, widget, loading = false, slug, onRemove, onStateSaved, onSaveCode, onRegenerate } = props
  const { showToast } = useToast()
  const blockRef = useRef<HTMLDivElement>(null)
  const [opened, setOpened] = useState<'code' | 'regenerate' | null>(null)

  // Counts only once loading is over, so a record that is merely being fetched again doesn't close
  // the drawer.
  const hasLostCode = opened === 'code' && !widget && !loading
  useEffect(() => {
    if (!hasLostCode) return
    // Without this reset the drawer would spring open again if the record came back.
    setOpened(null)
    showToast({ message: WIDGET_CODE_GONE_TOAST, tone: 'error' })
  }, [hasLostCode, showToast])

  function close() {
    setOpened(null)
    // The menu that opened it may have been replaced together with its widget, and then the focus has nowhere to return.
    requestAnimationFrame(() => {
      // Focus on the body means that nothing holds it. Anything else was focused on purpose and
      // keeps it.
      if (document.activeElement !== document.body) return
      blockRef.current?.querySelector<HTMLElement>('[aria-haspopup]')?.focus({ preventScroll: true })
    })
  }

  if (!widget) {
    return (
      <WidgetShell widgetId={widgetId}>
        <div style={{ minHeight: lastWidgetHeight(widgetId) }}>{loading ? <WidgetSkeleton /> : <WidgetError />}</div>
      </WidgetShell>
    )
  }

  // If the callback is withdrawn while the panel is open, the live widget shows again.
  if (opened === 'regenerate' && onRegenerate) {
    const regenerate = async (prompt: string, signal: AbortSignal) => {
      const outcome = await onRegenerate(prompt, signal)
      if (outcome.ok && !signal.aborted) close() // Once the panel is closed, the code may be open in its place.
      return outcome
    }
    return (
      <WidgetShell widgetId={widgetId}>
        <WidgetAuthoringPanel initialPrompt={widget.prompt ?? ''} onGenerate={regenerate} onClose={close} />
      </WidgetShell>
    )
  }

  // The key follows the code, so new code mounts a fresh LiveWidget, while a change to other
  // fields keeps the running one. The drawer stands outside the keyed element and stays open
  // through a save.
  return (
    <div ref={blockRef}>
      <LiveWidget
        key={widgetCodeKey(widget)}
        {...{ widget, slug, onRemove, onStateSaved }}
        onOpenCode={onRemove && (() => setOpened('code'))}
        onRegenerate={onRegenerate && widget.source === 'ai' ? () => setOpened('regenerate') : undefined}
      />
      {opened === 'code' && <WidgetCodeDrawer open {...{ widget, onSaveCode }} onClose={close} />}
    </div>
  )
}
