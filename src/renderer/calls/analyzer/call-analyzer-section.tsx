/*
 * Lists the analyzer's views as a foldable section of the calls column. CallAnalyzerSection
 * decides whether there is anything to draw, Section holds the fold state and the heading, and
 * Rows turns the read's state into a note or a list of buttons. A retry travels from the note up
 * to Section, which moves the focus before it reads again.
 */
import { useId, useState } from 'react'
import { buttonClass } from '../../shared/controls/button-class'
import { IconButton } from '../../shared/controls/icon-button'
import { CallIcon } from '../../shared/icons/call-icon'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { COLUMN_ROW_CLASS } from '../../shared/layout/column-row-class'
import { FoldButton } from '../../shared/layout/fold-button'
import { FailedNote } from '../../shared/states/failed-state'
import { CALL_ANALYZER_COPY as COPY } from './call-analyzer-copy'
import { GradeSquare } from './grade-square'
import { type CallAnalyzerColumn, useCallAnalyzerColumn } from './use-call-analyzer-views'

const NOTE_CLASS = 'px-2 py-1.5 text-secondary'

/** The analyzer's views in the calls column. */
export function CallAnalyzerSection() {
  const column = useCallAnalyzerColumn()
  // Section is a component of its own so that its hooks run only when there is a column to show.
  // Hiding unmounts it, so a section that was folded comes back open.
  return column && column.views.state.status !== 'hidden' && <Section {...column} />
}

function Section(column: CallAnalyzerColumn) {
  const [open, setOpen] = useState(true)
  // Labels the section and also lets tryAgain find the fold button, which stays mounted when the
  // failed note goes.
  const headId = useId()
  const { state, retry } = column.views

  function tryAgain() {
    document.getElementById(headId)?.focus() // The pressed button is about to unmount.
    retry()
  }

  // The link arrives with the ready state, so the button for a new dashboard waits for it. Folding
  // removes the rows but leaves that button.
  return (
    <section aria-labelledby={headId} className="pt-4">
      <div className="flex items-center">
        <h2 className="min-w-0 flex-1">
          <FoldButton id={headId} open={open} onClick={() => setOpen(!open)}>
            {COPY.section}
          </FoldButton>
        </h2>
        {state.status === 'ready' && <NewDashboard link={state.newLink} />}
      </div>
      {open && <Rows {...column} onRetry={tryAgain} />}
    </section>
  )
}

function NewDashboard({ link }: { readonly link: string | null }) {
  const plus = <CallsMockIcon name="plus" className="size-4" />
  // Without a link the control keeps its place as a disabled button that gives the reason.
  if (link === null) {
    return (
      <IconButton size="icon-small" label={COPY.newDashboard} disabledReason={COPY.newDashboardUnavailable}>
        {plus}
      </IconButton>
    )
  }
  return (
    <a
      href={link}
      target="_blank"
      rel="noopener noreferrer"
      aria-label={COPY.newDashboard}
      data-tip={COPY.newDashboardTitle}
      className={buttonClass('quiet', 'icon-small')}
    >
      {plus}
    </a>
  )
}

function Rows({ views: { state }, openId, onOpen, onRetry }: CallAnalyzerColumn & { readonly onRetry: () => void }) {
  if (state.status === 'loading') {
    return (
      <p role="status" className={NOTE_CLASS}>
        {COPY.loading}
      </p>
    )
  }
  // Takes every status other than loading and ready, as hidden was already handled in
  // CallAnalyzerSection. The test's "not-provisioned" answer ends up here, with a retry.
  if (state.status !== 'ready') {
    return (
      <FailedNote className={NOTE_CLASS} onRetry={onRetry}>
        {COPY.failed}
      </FailedNote>
    )
  }
  if (state.views.length === 0) return <p className={NOTE_CLASS}>{COPY.empty}</p>
  // The || undefined leaves aria-current off the other rows instead of writing "false". The hidden
  // text makes a row read as "Sales, Grade B", and a null grade removes text and square together.
  return (
    <ul aria-label={COPY.section}>
      {state.views.map((view) => (
        <li key={view.id}>
          <button
            type="button"
            aria-current={view.id === openId || undefined}
            onClick={() => onOpen(view)}
            className={COLUMN_ROW_CLASS}
          >
            <CallIcon name="layoutGrid" className="size-4 shrink-0" />
            <span dir="auto" data-tip-cut className="flex-1 truncate text-left">
              {view.name}
            </span>
            {view.grade !== null && (
              <span data-tip={COPY.gradeExplained} className="relative flex">
                <span className="sr-only">{`, ${COPY.grade} `}</span>
                <GradeSquare small grade={view.grade} />
              </span>
            )}
          </button>
        </li>
      ))}
    </ul>
  )
}
