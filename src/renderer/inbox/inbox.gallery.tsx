/*
 * Shows the inbox's visual parts in labelled specimens, fed with fixed sample values in place of
 * loaded data. Two pieces of state make it react: the chosen box, which the three looks of the
 * switch share, so that choosing in one changes them all, and the sample answer, which keeps its
 * own open state and draft. The callbacks for retrying and loading more are empty, so pressing
 * those has no effect.
 */
import { useId, useState } from 'react'
import { Specimen } from '../shared/gallery/specimen'
import type { InboxAnswerView } from './answers/answer-entries'
import { InboxPill } from './count/inbox-pill'
import type { InboxBox } from './data/inbox-data'
import { InboxAnswerPanel, InboxAnswerToggle } from './panels/inbox-answer-panel'
import { InboxAgentFace, InboxAvatar, InboxNoticeTile, PersonFace } from './rows/inbox-faces'
import { InboxEmpty, InboxFailed, InboxLines, InboxLoadMore, InboxSkeleton } from './rows/list-states'
import { InboxBoxes, InboxBoxSwitch } from './views/inbox-box-switch'

const BOXES: readonly InboxBox[] = ['inbox', 'email', 'my-work']
const COUNTS = { total: 12, email: 3, mentions: 2 }
/**
 * Spread into both the lines and the failed state, which take the same pair of props. With
 * `retrying` fixed at false, neither shows a retry under way.
 */
const RETRY = { retrying: false, onRetry() {} }

export const TITLE = 'Inbox'

export function Section() {
  const [box, setBox] = useState<InboxBox>('inbox')
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="the box switch: in the column, in a popover, in the bar">
        <InboxBoxes value={BOXES}>
          {(['column', 'popover', 'bar'] as const).map((look) => (
            <div key={look} className="w-64">
              <InboxBoxSwitch look={look} box={box} counts={COUNTS} onChoose={setBox} />
            </div>
          ))}
        </InboxBoxes>
      </Specimen>
      <Specimen title="counts and faces">
        <InboxPill count={4} />
        <InboxPill count={120} />
        <InboxAgentFace name="Survey" />
        <PersonFace name="Noor Haddad" />
        <InboxAvatar name="Sunniva Lie" />
        <InboxNoticeTile kind="mention" />
        <InboxNoticeTile kind="notification" />
      </Specimen>
      <Specimen title="an answer under its row">
        <RowAnswer />
      </Specimen>
      <Specimen title="what the rows are missing">
        <div className="grid w-full gap-3">
          <InboxLines refreshFailedText="Couldn't refresh." unavailable={['mention']} mentionsHasMore {...RETRY} />
          <InboxLoadMore busy={false} failed onLoadMore={() => {}} />
        </div>
      </Specimen>
      <Specimen title="loading">
        <div className="w-full">
          <InboxSkeleton />
        </div>
      </Specimen>
      <Specimen title="failed, and empty">
        <div className="w-full">
          <InboxFailed reason="unavailable" {...RETRY} />
          <InboxEmpty />
        </div>
      </Specimen>
    </div>
  )
}

/**
 * The toggle and the panel get the same `view`, built anew on each render, so they can't disagree
 * about being open. `titleId` ties both to the question's text, and `panelId` ties the toggle to
 * the panel.
 */
function RowAnswer() {
  const titleId = useId()
  const panelId = useId()
  // Starts open, so that the panel can be seen without a press.
  const [open, setOpen] = useState(true)
  // The draft lives here because the panel is unmounted while closed. Text typed before closing is
  // there again after reopening, and sending empties it.
  const [text, setText] = useState('')
  // The part of the view that stays the same throughout: sending sets no message and leaves
  // `closed` false.
  const settled = { message: null, closed: false, dim: false, seq: 0 }
  const view: InboxAnswerView = { open, text, ready: true, sending: false, locked: false, ...settled }
  return (
    <div className="grid w-full gap-2">
      <div className="flex items-center justify-between">
        <span id={titleId}>A question from Tender</span>
        <InboxAnswerToggle view={view} panelId={panelId} describedBy={titleId} onToggle={() => setOpen(!open)} />
      </div>
      {open && (
        <InboxAnswerPanel
          id={panelId}
          view={view}
          question="Which lots should we **bid** for?"
          agentName="Tender"
          titleId={titleId}
          options={['The galleries', 'Both']}
          onDraft={setText}
          onSend={() => setText('')}
          onClose={() => setOpen(false)}
        />
      )}
    </div>
  )
}
