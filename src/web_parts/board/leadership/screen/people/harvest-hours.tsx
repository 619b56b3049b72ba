/*
 * Tells how the month's Harvest hours matched the clients and people of the board. Absent data
 * draws nothing, a status other than 'read' draws the reason that came with it, and read data goes
 * to `ReadHours`. That shows the total, the hours that are left out and, when names stayed
 * unmatched, a hint with two lists of them.
 */
import { memo } from 'react'
import { plural } from '../../../../../bridge/counted'
import { monthLabel } from '../../../contract/board-days'
import type { BoardHarvestHours } from '../../view/leadership-board-view'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel, SubHeading } from '../panels/board-panel'

/**
 * This suffix and the next follow an hours text and a space, so they begin in the middle of a
 * sentence.
 */
const HARVEST_HOURS_NOT_ON_SHEET_SUFFIX = 'were tracked for clients that aren’t on the sheet.'
const HARVEST_LEFT_OUT_SUFFIX = 'are of people whom this board leaves out.'
const HARVEST_NO_TIME = 'Nobody has tracked time in this month yet.'
const HARVEST_ALL_MATCHED = 'All hours belong to clients and people of this board.'
const HARVEST_ZELNOR_MATCH_HINT = 'To count these hours, give clients and people the names that the budget sheet has.'
const HARVEST_MAPPING_HINT = 'To count these hours, give clients and people the same names on the sheet and in Harvest.'
const HARVEST_CLIENTS_HEADING = 'Clients not on the sheet'
const HARVEST_PEOPLE_HEADING = 'People not on the sheet'
const HARVEST_NONE_LISTED = 'None'

type HarvestHoursProps = {
  /** Absent while Harvest isn't connected. */
  readonly harvest?: BoardHarvestHours | undefined
  /**
   * Only picks the hint that is shown when names stayed unmatched.
   */
  readonly zelnorBoard?: boolean
}

/** How the hours of the month found their clients and people. */
export const HarvestHours = memo(function HarvestHours({ harvest, zelnorBoard = false }: HarvestHoursProps) {
  if (!harvest) return null
  return (
    <BoardPanel section="harvest" aside={<SourceChip source="harvest" />} bodyClassName="gap-2!">
      {harvest.status === 'read' ? (
        <ReadHours harvest={harvest} zelnorBoard={zelnorBoard} />
      ) : (
        <p className="wrap-anywhere text-muted">{harvest.reason}</p>
      )}
    </BoardPanel>
  )
})

type ReadHoursProps = {
  /**
   * Narrowed to the 'read' status, as the totals and lists are reached only after `HarvestHours`
   * has checked it.
   */
  readonly harvest: Extract<BoardHarvestHours, { readonly status: 'read' }>
  readonly zelnorBoard: boolean
}

function ReadHours({ harvest, zelnorBoard }: ReadHoursProps) {
  // With 0 entries the panel says that nobody has tracked time. With 5 it either says that all
  // hours matched or shows the hint and the lists. The line on left-out hours doesn't depend on
  // this and shows whenever its text is defined.
  const { totalText, month, entryCount, unmatchedClients, unmatchedPeople, leftOutHoursText } = harvest
  // One name in either list is enough. No clients and 2 people give true, and if the month has
  // entries both lists are drawn, the empty one with 'None'.
  const hasUnmatched = unmatchedClients.length + unmatchedPeople.length > 0
  return (
    <>
      <p className="tabular-nums type-strong">{harvestTotalLine(totalText, month, entryCount)}</p>
      {hasUnmatched && (
        <p className="text-muted">
          {harvest.unmatchedClientHoursText} {HARVEST_HOURS_NOT_ON_SHEET_SUFFIX}
        </p>
      )}
      {leftOutHoursText !== undefined && (
        <p className="text-muted">
          {leftOutHoursText} {HARVEST_LEFT_OUT_SUFFIX}
        </p>
      )}
      {entryCount === 0 && <p className="text-muted">{HARVEST_NO_TIME}</p>}
      {entryCount > 0 && !hasUnmatched && <p>{HARVEST_ALL_MATCHED}</p>}
      {entryCount > 0 && hasUnmatched && (
        <>
          <p className="text-muted">{zelnorBoard ? HARVEST_ZELNOR_MATCH_HINT : HARVEST_MAPPING_HINT}</p>
          <div className="mt-2 grid gap-x-8 gap-y-4 @2xl:grid-cols-2">
            <NameList heading={HARVEST_CLIENTS_HEADING} names={unmatchedClients} />
            <NameList heading={HARVEST_PEOPLE_HEADING} names={unmatchedPeople} />
          </div>
        </>
      )}
    </>
  )
}

function harvestTotalLine(total: string, month: string, entryCount: number): string {
  // Both forms are passed because 'entry' doesn't form its plural with a plain s.
  return `${total} in ${monthLabel(month)}, from ${plural(entryCount, 'time entry', 'time entries')}`
}

type NameListProps = {
  readonly heading: string
  /**
   * `text` is drawn beside the name as it comes, so it has to be formatted already.
   */
  readonly names: readonly { readonly name: string; readonly text: string }[]
}

/**
 * The heading carries the count, as in 'Clients not on the sheet (3)'. A name that is there twice
 * gets two lines and counts twice.
 */
function NameList({ heading, names }: NameListProps) {
  return (
    <div className="grid min-w-0 content-start gap-1">
      <SubHeading>
        {heading} ({names.length})
      </SubHeading>
      {names.length === 0 ? (
        <p className="text-muted">{HARVEST_NONE_LISTED}</p>
      ) : (
        <ul>
          {names.map(({ name, text }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: names can be there twice.
            <li key={`${at}|${name}`} className="flex justify-between gap-3 border-divider border-b py-1">
              <span dir="auto" className="wrap-anywhere min-w-0">
                {name}
              </span>
              <span className="whitespace-nowrap tabular-nums">{text}</span>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}
