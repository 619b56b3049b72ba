/*
 * Lets any card in a list open one share dialog that is held above the cards. A card's button
 * finds the host through context and passes its call and itself; the host stores these as the
 * session and opens the dialog. On closing, the session is used to give the keyboard focus back to
 * the list.
 */
import { createContext, type ReactNode, useCallback, useContext, useId, useState } from 'react'
import { cx } from '../../shared/cx'
import { canTakeKeyboard } from '../../shared/focus/restore-focus'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { CallSharePanel } from './call-share-panel'
import { useCallShare } from './use-call-share'
import { useShareClosing } from './use-share-closing'

const CALLS_LIST_COPY = { shareCall: (title: string) => `Share ${title}` }

type Session = {
  readonly callId: string
  readonly title: string
  readonly opener: HTMLElement
  /**
   * Looked up at the click, while the opener is surely still in the page. Once detached, it could
   * no longer lead to its list.
   */
  readonly root: HTMLElement | null
}
type OpenShare = (callId: string, title: string, opener: HTMLElement) => void
type HostProps = { readonly onCallChanged?: () => void }

const ShareContext = createContext<OpenShare | null>(null)
const useOpenShare = () => useContext(ShareContext)

/** Holds the share dialog for the cards inside it. A card can't: it is unmounted when it scrolls away. */
export function CallShareHost({ onCallChanged, children }: HostProps & { readonly children: ReactNode }) {
  // The session and the open flag are separate because closing only clears the flag. The dialog
  // stays mounted with its session, which it still needs for returning the focus.
  const [session, setSession] = useState<Session | null>(null)
  const [open, setOpen] = useState(false)
  // Stable, or every card's button would re-render.
  const openShare = useCallback<OpenShare>((callId, title, opener) => {
    setSession({ callId, title, opener, root: opener.closest('[data-share-root]') })
    setOpen(true)
  }, [])
  // The key is the call's id: sharing another call starts with fresh share state, while opening
  // the same call again keeps what is there.
  return (
    <ShareContext value={openShare}>
      {children}
      {session && (
        <ShareSession key={session.callId} {...{ session, open, onCallChanged }} onClosed={() => setOpen(false)} />
      )}
    </ShareContext>
  )
}

type CallShareButtonProps = { readonly callId: string; readonly title: string; readonly className: string }

/** A card's share button. Outside a host it renders nothing. */
export function CallShareButton({ callId, title, className }: CallShareButtonProps) {
  const openShare = useOpenShare()
  if (!openShare) return null
  return (
    <button
      type="button"
      aria-label={CALLS_LIST_COPY.shareCall(title)}
      aria-haspopup="dialog"
      data-share-call={callId}
      onClick={(event) => {
        event.stopPropagation() // The card would open the call.
        // `currentTarget` is the button itself, even when the click landed on the icon inside it.
        openShare(callId, title, event.currentTarget)
      }}
      className={cx(
        'grid size-7 place-items-center rounded-control bg-surface text-secondary hover:text-primary',
        className,
      )}
    >
      <CallsMockIcon name="share" className="size-4" />
    </button>
  )
}

type ShareSessionProps = HostProps & {
  readonly session: Session
  readonly open: boolean
  readonly onClosed: () => void
}

function ShareSession({ session, open, onClosed, onCallChanged }: ShareSessionProps) {
  const titleId = useId()
  // A save and a call that is gone both reach the list through the same callback, as either can
  // make it out of date.
  const share = useCallShare(session.callId, { title: session.title, onSaved: onCallChanged, onGone: onCallChanged })
  const closing = useShareClosing(share, onClosed)
  return (
    <ModalDialog
      open={open}
      busy={share.busy}
      labelledBy={titleId}
      placement="picker"
      onRequestClose={closing.close}
      onBusyCancel={closing.close}
      returnFocus={() => giveFocusBack(session)}
    >
      <CallSharePanel {...{ share, closing, titleId }} />
    </ModalDialog>
  )
}

/** The list may have been read again while the dialog was open, and have lost the opener. */
function giveFocusBack({ root, callId, opener }: Session) {
  // The order is the preference: the same call's new button, then the selected tab, the heading,
  // and at last any button or input. The id is escaped because a quote in it would break the
  // selector.
  const selectors = [
    `[data-share-call="${CSS.escape(callId)}"]`,
    '[role="tab"][aria-selected="true"]',
    'h1',
    'button, input',
  ]
  const others = selectors.flatMap((selector) => [...(root?.querySelectorAll(selector) ?? [])])
  // The opener is tried before the others. Without a root it is the only candidate, and if nothing
  // can take the keyboard the focus is left alone.
  const target = [opener, ...others].find(canTakeKeyboard)
  // A heading can't be focused by default; -1 allows it from code without adding a Tab stop.
  if (target?.matches('h1')) target.tabIndex = -1
  target?.focus()
}
