/*
 * Draws the bodies of two kinds of proposal: an import described by a plan, and an import of
 * contracts described by a preview. Both can come without their details, and then show a single
 * note in their place. A plan is drawn from top to bottom as destination, scope, counts, warnings,
 * samples and errors. The editing handle is passed down to the status field, the one part here
 * that can be changed.
 */
import type { ImportBody, ImportPlan, PandaDocBody } from '../../../../bridge/chat/proposal-body'
import { Pill } from '../../../shared/controls/pill'
import type { ProposalEditing } from '../proposals/proposal-editing'
import { PROPOSAL_BODY_COPY as COPY } from './body-copy'
import { StatusFieldPicker } from './body-pickers'
import { BodyHeading, BodyList, BodyNote, BodyRows, BodyWarning, INSET_CLASS } from './body-pieces'

type Editing = { readonly editing: ProposalEditing | null }

/**
 * A null plan means that the preview isn't there yet. The title stands outside the test, so the
 * card says what it is about in the meantime.
 */
export function ImportBodyView({ body: { title, plan }, editing }: Editing & { readonly body: ImportBody }) {
  return (
    <>
      <p className="type-strong">{title}</p>
      {plan ? <Plan plan={plan} editing={editing} /> : <BodyNote>{COPY.preparing}</BodyNote>}
    </>
  )
}

/**
 * The plan's own warning shows only while the proposal can still be edited, since it speaks to a
 * pending decision. The warnings about Docs and oversized lists stay afterwards.
 */
function Plan({ plan, editing }: Editing & { readonly plan: ImportPlan }) {
  // errors holds the lines to show and moreErrors counts the rest, so the heading needs their sum:
  // 1 line and 2 more make 3. The "nothing to import" note is held back when there are errors,
  // because the empty result may come from them.
  const { delta, changedTasks, sampleTasks, errors, moreErrors } = plan
  return (
    <>
      <div className={INSET_CLASS}>
        <BodyNote>{COPY.destination}</BodyNote>
        <p className="type-strong">{plan.destination}</p>
        {plan.sourceScope && (
          <p>
            {COPY.sourceScope} <span className="type-strong">{plan.sourceScope}</span>
          </p>
        )}
      </div>
      <p className="flex flex-wrap items-center gap-x-2 gap-y-1 type-caption">
        <Pill tone={delta ? 'green' : 'gray'}>{delta ? COPY.deltaImport : COPY.fullImport}</Pill>
        {delta && changedTasks !== null && <span>{COPY.changedTasks(changedTasks)}</span>}
        <span className="text-muted">{delta ? COPY.deltaScope : COPY.fullScope}</span>
      </p>
      {editing && plan.warning && <BodyWarning>{plan.warning}</BodyWarning>}
      {plan.statusField && <StatusFieldPicker field={plan.statusField} editing={editing} />}
      <BodyRows label={COPY.counts} rows={plan.counts} />
      {plan.docsPartial && <BodyWarning>{COPY.docsPartial}</BodyWarning>}
      {plan.oversizedLists > 0 && <BodyWarning>{COPY.oversized(plan.oversizedLists)}</BodyWarning>}
      {sampleTasks.length > 0 && (
        <BodyHeading heading={COPY.sampleTasks}>
          <BodyList label={COPY.sampleTasks} lines={sampleTasks.map(sampleLine)} />
        </BodyHeading>
      )}
      {plan.nothingToImport && errors.length === 0 && <BodyNote>{COPY.nothingToImport}</BodyNote>}
      {errors.length > 0 && (
        <div className="tone-red flex flex-col gap-1 rounded-control px-3 py-2 type-caption">
          <p className="font-semibold">{COPY.traversalErrors(errors.length + moreErrors)}</p>
          <BodyList label={COPY.traversalErrors(errors.length + moreErrors)} lines={errors.map(cutLine)} />
          {moreErrors > 0 && <p>{COPY.moreErrors(moreErrors)}</p>}
        </div>
      )}
    </>
  )
}

/**
 * Cuts a text to one line with an ellipsis. dir="auto" takes the direction from the text itself,
 * so a right-to-left title is cut at its proper end.
 */
const cutLine = (text: string) => (
  <p dir="auto" data-tip-cut className="grow truncate">
    {text}
  </p>
)

/**
 * The status keeps its width up to half of the row, and the title gives way first. Without that
 * limit a long status could push the title out.
 */
const sampleLine = ({ title, status }: ImportPlan['sampleTasks'][number]) => (
  <div className="flex items-center gap-2">
    {cutLine(title)}
    <span className="flex max-w-1/2 shrink-0">
      <Pill tone="gray">{status}</Pill>
    </span>
  </div>
)

/**
 * An empty titles or clientDates list leaves no trace, because BodyList returns null for it. The
 * footer stays in either case.
 */
export function PandaDocBodyView({ body: { preview } }: { readonly body: PandaDocBody }) {
  // Ends here without the footer, whose promise of what approving imports wouldn't hold.
  if (!preview) return <BodyNote>{COPY.pandaDocUnreadable}</BodyNote>
  // Withheld details take precedence: the reader learns why titles and dates are missing, and
  // datesLine isn't shown even if there is one.
  const note = preview.withheld ? COPY.pandaDocWithheld : preview.datesLine
  return (
    <>
      <p className="type-strong">{preview.countLine}</p>
      <BodyList label={COPY.contractsFound} lines={preview.titles} marker="bullet" />
      {note && <BodyNote>{note}</BodyNote>}
      <BodyList label={COPY.clientDates} lines={preview.clientDates} />
      <BodyNote>{COPY.pandaDocFooter}</BodyNote>
    </>
  )
}
