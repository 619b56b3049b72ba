import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { Button } from '../controls/button'
import { Choice } from './choice'
import { CopyTextButton } from './copy-text-button'
import {
  dropBriefAside,
  dropBriefText,
  useCannotKeepYet,
  useKeptBriefs,
  useKeptHereOnly,
  useNotKept,
} from './kept-briefs'
import { KEPT_TEXT_COPY, KEPT_WORDS } from './kept-text-copy'
import { isFailing, type KeptPlace, type KeptTextState, placeKey } from './kept-text-state'
import { NoticeBox } from './notice-box'

const COPY = KEPT_TEXT_COPY.notice
/** Between the notices and the line being typed. */
const CARET_GAP_PX = 24

type Actions = {
  /** Reads the place again and shows the newest version. May resolve to false: the editor stays. */
  readonly onReload: () => unknown
  /** Whether the newest version can be read. */
  readonly readNewer: () => Promise<boolean>
  /** Sends the kept text again. */
  readonly saveNow: () => void
}

/** Stands above an editor, inside its scrolling region, whenever the place's text isn't being saved. */
export function BriefNotice({ place, ...actions }: Actions & { readonly place: KeptPlace }) {
  const record = useKeptBriefs().find((one) => placeKey(one) === placeKey(place))
  const isNotKept = useNotKept()(place)
  const isHereOnly = useKeptHereOnly()(place)
  const cannotKeepYet = useCannotKeepYet()
  if (!record) return null
  const hasProblem =
    record.pausedSince !== null || (record.text !== null && record.text.why !== 'unsaved') || isFailing(record)
  if (!(hasProblem || isReplaced(record) || record.aside.length > 0 || isNotKept || cannotKeepYet)) return null

  const status = cannotKeepYet ? COPY.cannotKeepYet : isHereOnly && !isNotKept && COPY.hereOnly
  return (
    <StickyNotices>
      {status && (
        <p role="status" className="text-secondary">
          {status}
        </p>
      )}
      <KeptTextNotices record={record} isNotKept={isNotKept} {...actions} />
    </StickyNotices>
  )
}

const isReplaced = ({ replaced, open }: KeptTextState) => replaced && open

/** The boxes for one record, in their order. */
export function KeptTextNotices(props: Actions & { readonly record: KeptTextState; readonly isNotKept: boolean }) {
  const { record, isNotKept, onReload, readNewer, saveNow } = props
  const { text, aside, sending } = record
  const word = KEPT_WORDS[record.kind]
  const isPaused = !isReplaced(record) && (record.pausedSince !== null || text?.why === 'conflict')
  const choice = { place: record, readNewer, onKept: onReload }
  const reload = (label: string) => (
    <Button variant="secondary" size="small" onClick={onReload}>
      {label}
    </Button>
  )
  function takeNewer() {
    dropBriefText(record)
    return onReload()
  }

  return (
    <>
      {isReplaced(record) && (
        <NoticeBox title={COPY.replacedTitle} text={COPY.replacedText} controls={reload(COPY.openNewest)} />
      )}
      {isPaused && !text && (
        <NoticeBox title={COPY.conflictTitle} text={COPY.conflictEmptyText(word)} controls={reload(COPY.openNewer)} />
      )}
      {isPaused && text && (
        <NoticeBox
          title={COPY.conflictTitle}
          text={COPY.conflictText(word)}
          controls={
            // The editor stays after "Keep mine": it shows this text already.
            <Choice {...choice} mine={text.content} asideId={null} onKept={() => {}} onNewer={takeNewer} />
          }
        />
      )}
      {isNotKept && <NoticeBox title={COPY.notKeptTitle} text={COPY.notKeptText(word)} />}
      {text && isFailing(record) && (
        <NoticeBox
          title={COPY.failedTitle}
          text={record.failure || COPY.failedText}
          controls={
            <>
              <Button variant="secondary" size="small" busy={sending > 0} onClick={saveNow}>
                {COPY.tryAgain}
              </Button>
              <CopyTextButton text={text.content} />
            </>
          }
        />
      )}
      {text?.why === 'too-long' && (
        <NoticeBox
          title={COPY.tooLongTitle(word)}
          text={COPY.tooLongText}
          controls={<CopyTextButton text={text.content} />}
        />
      )}
      {aside.map(({ id, content }) => (
        <NoticeBox
          key={id}
          title={COPY.asideTitle}
          text={COPY.asideText(word)}
          controls={<Choice {...choice} mine={content} asideId={id} onNewer={() => dropBriefAside(record, id)} />}
        />
      ))}
    </>
  )
}

/** Stays in sight while the editor scrolls (at `--sticky-top`), and scrolls the line being typed out from under itself. */
function StickyNotices({ children }: { children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  const height = useRef(0)
  // A render that adds nothing leaves the page where somebody has scrolled it.
  useLayoutEffect(() => {
    const before = height.current
    height.current = ref.current?.offsetHeight ?? 0
    if (ref.current && height.current > before) uncoverCaret(ref.current)
  })
  useLayoutEffect(() => {
    const uncover = () => ref.current && uncoverCaret(ref.current)
    document.addEventListener('selectionchange', uncover)
    return () => document.removeEventListener('selectionchange', uncover)
  }, [])
  return (
    <div
      ref={ref}
      role="none"
      data-unsaved-brief
      // Their controls leave the caret in the editor. Their text can be selected.
      onMouseDown={(event) => (event.target as Element).closest('button, summary') && event.preventDefault()}
      className="sticky top-[var(--sticky-top,0px)] z-10 grid max-h-[50vh] grid-cols-1 gap-2 overflow-y-auto bg-page pt-2 pb-4"
    >
      {children}
    </div>
  )
}

function uncoverCaret(notices: HTMLElement) {
  const selection = document.getSelection()
  const editor = document.activeElement
  if (!selection?.isCollapsed || selection.rangeCount === 0) return
  if (!(editor instanceof HTMLElement && editor.isContentEditable)) return
  let scroller = notices.parentElement
  while (scroller && scroller.scrollTop === 0) scroller = scroller.parentElement
  if (!scroller?.contains(editor)) return
  const range = selection.getRangeAt(0)
  // An empty line has no text to measure.
  const line =
    range.getClientRects()[0] ??
    (range.startContainer instanceof Element ? range.startContainer.getBoundingClientRect() : null)
  const coveredPx = line ? notices.getBoundingClientRect().bottom - line.top : 0
  if (coveredPx > 0) scroller.scrollTop -= coveredPx + CARET_GAP_PX
}
