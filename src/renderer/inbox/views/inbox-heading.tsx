/*
 * Shows the current box or view as the page's heading and, where the views list has no place on
 * screen, makes that heading the button that opens it. The layout decides between a plain heading,
 * a popover and a bottom sheet, and one state value records which of the two overlays is open. A
 * choice made in either goes to the caller's navigation and then closes the overlay. Focus returns
 * to the heading through `headingRef`, which follows whichever element is rendered.
 */
import { PanelLeft } from 'lucide-react'
import { type KeyboardEvent, type RefObject, useEffect, useId, useRef, useState } from 'react'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { restoreFocus, tabStopsIn } from '../../shared/focus/restore-focus'
import { StripIcon } from '../../shared/icons/strip-icon'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import type { PanelShape } from '../../shared/overlays/overlay-look'
import { Popover } from '../../shared/overlays/popover'
import { useAnchoredPanel } from '../../shared/overlays/use-anchored-panel'
import { inboxPendingLabel, inboxPillText } from '../count/count-text'
import { boxCount } from './inbox-box-switch'
import { ChevronIcon, type InboxNavigation, InboxViewsList } from './inbox-views-list'
import { BOX_LABELS, VIEWS_COPY } from './views-copy'

const SHEET: PanelShape = { layout: 'items-end', box: 'max-h-3/4 w-full rounded-t-dialog border-t', motion: 'sheet' }

/** Where the views list is: in the area's column, docked beside the content, or behind the heading. */
export type ViewsLayout = {
  readonly wide: boolean
  readonly inColumn: boolean
  readonly docked: boolean
  readonly onToggleDock: () => void
}

type Props = {
  readonly id: string
  readonly viewTitle: string
  readonly navigation: InboxNavigation
  readonly layout: ViewsLayout
  /** Gets the element that takes the focus when nothing better can. */
  readonly headingRef: RefObject<HTMLElement | null>
}

/** Names the current box or view. While the views list isn't on screen, it opens that. */
export function InboxHeading({ id, viewTitle, navigation, layout, headingRef }: Props) {
  const { wide, inColumn, docked, onToggleDock } = layout
  const { box, view, counts } = navigation
  // Being docked counts only when the page is wide: a narrow page that isn't in the column gets
  // the button even if `docked` is true.
  const isButton = !inColumn && !(wide && docked)
  const form = isButton ? (wide ? 'popover' : 'sheet') : 'plain'
  // Tied to the form, so that a resize closes it.
  const [openAs, setOpenAs] = useState<typeof form | null>(null)
  // Set during the render, so React renders again before anything reaches the screen. If the sheet
  // is open when the page becomes wide, `openAs` is `sheet` and `form` is `popover`: the state
  // goes to null, and no popover opens in its place.
  if (openAs !== null && openAs !== form) setOpenAs(null)

  const panelRef = useRef<HTMLDivElement>(null)
  const currentRef = useRef<HTMLButtonElement>(null)
  // The hook is told of the popover only, as the sheet has a dialog of its own. The trigger serves
  // both, because opening stores the current `form`.
  const { panelId, trigger } = useAnchoredPanel({
    open: openAs === 'popover',
    onOpenChange: (open) => setOpenAs(open ? form : null),
    buttonRef: headingRef,
    panelRef,
    initialFocus: currentRef,
    fallbackFocus: () => headingRef.current,
  })
  useFocusAfterOutsidePress(openAs === 'popover', headingRef)

  const close = () => setOpenAs(null)
  // Both overlays get this copy, whose handlers pass the choice on first and close afterwards.
  const closing: InboxNavigation = {
    ...navigation,
    onChooseBox(next) {
      navigation.onChooseBox(next)
      close()
    },
    onChoose(next) {
      navigation.onChoose(next)
      close()
    },
  }
  // Lets the button and the plain heading share one ref. When `isButton` changes, React swaps the
  // element and the ref follows.
  const setHeading = (element: HTMLElement | null) => {
    headingRef.current = element
  }
  // In the inbox the number belongs to `needs-you`, so under the other views none is shown.
  // Another box shows its own count, which may be null.
  const count = box === 'inbox' && view !== 'needs-you' ? null : boxCount(box, counts)
  const name = (
    <>
      <span className="truncate">{box === 'inbox' ? viewTitle : BOX_LABELS[box]}</span>{' '}
      <CountChip count={count} bare={inColumn} />
    </>
  )

  return (
    <div className={inColumn ? 'sr-only' : 'flex min-w-0 items-center gap-1'}>
      {wide && !inColumn && (
        <IconButton
          label={docked ? VIEWS_COPY.hideViews : VIEWS_COPY.showViews}
          aria-pressed={docked}
          onClick={onToggleDock}
          className="-ms-2"
        >
          <StripIcon icon={PanelLeft} size={16} />
        </IconButton>
      )}
      {isButton ? (
        <h2 id={id} className="min-w-0 type-heading">
          <button
            ref={setHeading}
            type="button"
            {...trigger}
            aria-expanded={openAs !== null}
            className="flex min-h-8 max-w-full items-center gap-2 rounded-control px-2 hover:bg-hover chosen:bg-selected"
          >
            {name}
            <ChevronIcon />
          </button>
        </h2>
      ) : (
        <h2
          ref={setHeading}
          id={id}
          tabIndex={-1}
          className="flex min-w-0 items-center gap-2 px-2 outline-hidden type-heading"
        >
          {name}
        </h2>
      )}
      {openAs === 'popover' && (
        <Popover id={panelId} panelRef={panelRef} buttonRef={headingRef} label={VIEWS_COPY.views} className="w-64 p-2">
          <InboxViewsList {...closing} place="popover" currentRef={currentRef} />
        </Popover>
      )}
      {form === 'sheet' && (
        <InboxViewsSheet open={openAs === 'sheet'} onClose={close} navigation={closing} headingRef={headingRef} />
      )}
    </div>
  )
}

/** A press on the empty page closes the popover, and only then takes the focus away. */
function useFocusAfterOutsidePress(isOpen: boolean, headingRef: RefObject<HTMLElement | null>) {
  useEffect(() => {
    if (!isOpen) return
    // The browser moves the focus as part of the press, so restoring it has to wait for the
    // release. The `mouseup` listener isn't removed in the cleanup, because the press itself
    // closes the popover and the cleanup can run before the release. `once` takes it off after
    // use.
    const onMouseDown = () =>
      document.addEventListener('mouseup', () => restoreFocus(() => headingRef.current), { once: true })
    // Listens in the capture phase, so a handler further down that stops the event can't hide the
    // press.
    window.addEventListener('mousedown', onMouseDown, true)
    return () => window.removeEventListener('mousedown', onMouseDown, true)
  }, [isOpen, headingRef])
}

type SheetProps = Pick<Props, 'navigation' | 'headingRef'> & { readonly open: boolean; readonly onClose: () => void }

function InboxViewsSheet({ open, onClose, navigation, headingRef }: SheetProps) {
  const titleId = useId()
  const currentRef = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    // The sheet's component stays mounted while closed, so this follows `open` and not the mount.
    // It puts the focus on the current row or tab.
    if (open) currentRef.current?.focus()
  }, [open])

  function loopTab(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Tab') return
    const stops = tabStopsIn(event.currentTarget)
    // Only the ends need help. With stops A, B and C, Tab on C goes to A and Shift+Tab on A goes
    // to C, while B is left to the browser. With no stops `from` is undefined, which the focused
    // element can't equal, so nothing happens.
    const [from, to] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
    if (document.activeElement !== from) return
    event.preventDefault()
    to?.focus()
  }

  return (
    <ModalDialog
      open={open}
      labelledBy={titleId}
      placement={SHEET}
      closeOnBackdrop
      onRequestClose={onClose}
      returnFocus={() => headingRef.current?.focus()}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only watches the Tab key of the controls inside. */}
      <div onKeyDown={loopTab} className="p-3">
        <h2 id={titleId} className="sr-only">
          {VIEWS_COPY.views}
        </h2>
        <InboxViewsList {...navigation} place="sheet" currentRef={currentRef} />
      </div>
    </ModalDialog>
  )
}

function CountChip({ count, bare }: { readonly count: number | null; readonly bare: boolean }) {
  const text = inboxPillText(count)
  // The pill text decides whether there is a chip. The check on `count` also narrows its type for
  // the label below.
  if (count === null || text === null) return null
  const label = inboxPendingLabel(count, text)
  return (
    <span
      data-tip={label}
      className={cx('tabular-nums type-caption', bare ? 'text-muted' : 'rounded-full px-1.5 tone-gray')}
    >
      <span aria-hidden>{text}</span>
      <span className="sr-only">{label}</span>
    </span>
  )
}
