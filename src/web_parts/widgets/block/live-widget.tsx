/*
 * Runs a widget in a sandboxed iframe, with its caption, notices and menu around it. What the
 * frame posts comes in through `useWidgetFrame`, which sets the height and hands states on to
 * `useWidgetState`; fresh data goes the other way, from `useWidgetRefresh` through `postData`. The
 * iframe is mounted only after earlier state saves have settled. An error message, a second load
 * or a repeated grab of the focus puts an error in its place, which stays until the component is
 * mounted anew.
 */
import { RefreshCw } from 'lucide-react'
import { type RefObject, useEffect, useMemo, useRef, useState } from 'react'
import type { WidgetView } from '../../../bridge/cortex/cortex-widget'
import { composeWidgetSrcdoc, WIDGET_SANDBOX } from '../../../bridge/widgets/compose-widget-srcdoc'
import { desktopWidgetFrame } from '../../../bridge/widgets/widget-frame-address'
import { Button } from '../../../renderer/shared/controls/button'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import * as COPY from '../widget-copy'
import { mayHoldEntries } from '../widget-requests'
import { stateSavesSettled } from './create-state-saver'
import { useFocusGuard } from './use-focus-guard'
import { lastWidgetHeight, useWidgetFrame } from './use-widget-frame'
import { useWidgetRefresh } from './use-widget-refresh'
import { useWidgetState } from './use-widget-state'
import { widgetCodeKey } from './widget-code-key'
import { WidgetKebab, type WidgetMenuActions } from './widget-kebab'
import { WidgetError, WidgetShell, WidgetSkeleton } from './widget-shell'
import { widgetChromeSourceLine } from './widget-source-line'

const SAVE_ERROR_TEXTS = { too_large: COPY.WIDGET_STATE_TOO_LARGE_TEXT, failed: COPY.WIDGET_STATE_SAVE_FAILED_TEXT }

type LiveWidgetProps = WidgetMenuActions & {
  readonly widget: WidgetView
  readonly slug: string
  /** The widget has stored something, which would be lost with it. */
  readonly onStateSaved?: () => void
}

/** A running widget under its caption. New code needs a new `key`. */
export function LiveWidget({ widget, slug, onStateSaved, ...actions }: LiveWidgetProps) {
  const { id: widgetId, html, css, js } = widget
  // A record that is read again must not reload the frame.
  const [start] = useState({ state: widget.state ?? null, data: widget.snapshotData ?? null })
  // `start` keeps its identity, so the address changes only with the slug, the id or the code. A
  // changed address would load the same iframe a second time, which counts as an escape: hence the
  // new `key` for new code.
  const address = useMemo(
    () => desktopWidgetFrame(slug, widgetId, composeWidgetSrcdoc({ widgetId, html, css, js, ...start })),
    [slug, widgetId, html, css, js, start],
  )

  const iframeRef = useRef<HTMLIFrameElement>(null)
  // Nothing sets this back, so a frame that has escaped can't return by a mere render.
  const [hasEscaped, setHasEscaped] = useState(false)
  const { onStateMessage, savedFlash, saveError, savedSession } = useWidgetState({ slug, widgetId, onStateSaved })
  // With the code in its key, a widget with new code starts at the minimum height, and one with
  // the same code at its last height.
  const { status, height, postData } = useWidgetFrame(widgetId, iframeRef, {
    onState: onStateMessage,
    frameKey: `${widgetId} ${widgetCodeKey(widget)}`,
  })
  const { refresh, refreshing, live, refreshedAt } = useWidgetRefresh({ slug, widgetId, postData })

  // A refresh that reached the frame puts its own time in place of the record's `snapshotAt`.
  const sourceLine = (
    <span aria-live="polite" className="flex min-w-0 items-center gap-1.5 text-muted type-caption">
      {live && <span aria-hidden className="size-1.5 shrink-0 rounded-full bg-success motion-safe:animate-pulse" />}
      <span data-tip-cut className="truncate">
        {widgetChromeSourceLine({ ...widget, snapshotAt: refreshedAt ?? widget.snapshotAt }, { live, savedSession })}
      </span>
      {savedFlash && <span className="text-success">{COPY.WIDGET_SAVED_FLASH_TEXT}</span>}
    </span>
  )
  // `holdsEntries` is a function, so it answers for the moment of the call. `mayHoldEntries` is
  // asked only if neither the record nor this session knows of a saved state.
  const headerExtras = (
    <>
      {widget.dataSource && (
        <Button variant="quiet" size="small" busy={refreshing} onClick={refresh}>
          <StripIcon icon={RefreshCw} size={14} />
          {COPY.WIDGET_REFRESH_LABEL}
        </Button>
      )}
      {(actions.onRemove || actions.onRegenerate) && (
        <WidgetKebab
          // Somebody else may have entered something since the editor was opened.
          holdsEntries={() => widget.hasState || savedSession || mayHoldEntries(slug, widgetId)}
          {...actions}
        />
      )}
    </>
  )
  // The next successful save sets `saveError` to null, which takes the notice away.
  const belowHeader = saveError && (
    <p role="status" className="tone-amber px-3 py-2 type-caption">
      {SAVE_ERROR_TEXTS[saveError]}
    </p>
  )

  // While loading, the wrapper is as high as the widget last was under any code. If that was 300
  // px and the code is new, the frame starts at 80 px inside a box of 300 px, and the text below
  // stays put until the first height message.
  return (
    <WidgetShell {...{ widgetId, sourceLine, headerExtras, belowHeader }}>
      {status === 'error' || hasEscaped ? (
        <WidgetError />
      ) : (
        <div className="relative" style={{ minHeight: status === 'loading' ? lastWidgetHeight(widgetId) : undefined }}>
          <div style={{ height }}>
            <WidgetFrame {...{ iframeRef, address }} title={widget.title} onEscape={() => setHasEscaped(true)} />
          </div>
          {status === 'loading' && <WidgetSkeleton overlay />}
        </div>
      )}
    </WidgetShell>
  )
}

type WidgetFrameProps = {
  readonly iframeRef: RefObject<HTMLIFrameElement | null>
  readonly address: string
  readonly title: string
  /** The frame has left the widget's page, or took the keyboard unasked. */
  readonly onEscape: () => void
}

function WidgetFrame({ iframeRef, address, title, onEscape }: WidgetFrameProps) {
  // The first load is the widget's own page. At the second, the count is 2 and `onEscape` runs.
  const loads = useRef(0)
  const [mayLoad, setMayLoad] = useState(false)
  // Waits for the saves that are open at mount. A failed one also counts as settled, so it can't
  // keep the frame away.
  useEffect(() => void stateSavesSettled().then(() => setMayLoad(true)), [])
  // Hooks must run on every render, so this stands before the early return. The guard reads the
  // ref only when an event comes, and does nothing while there is no frame.
  useFocusGuard(iframeRef, onEscape)
  if (!mayLoad) return null

  return (
    <iframe
      ref={iframeRef}
      src={address}
      title={title}
      sandbox={WIDGET_SANDBOX}
      referrerPolicy="no-referrer"
      onLoad={() => ++loads.current > 1 && onEscape()}
      // A widget is written for a white page, whatever our theme.
      className="block size-full bg-[Canvas] scheme-light"
    />
  )
}
