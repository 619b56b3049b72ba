/*
 * Draws a leadership board in two variants that end in the same LeadershipBoardPage, each handing
 * it a month and a comparison. The saved variant gets both from hooks that take the source, the
 * dashboard id and the reads. The given variant derives both from its data and reads nothing. In
 * either one the drawn month comes first, because the header for the comparison is taken from it.
 */
import { useMemo } from 'react'
import type { LeadershipMonthReads } from '../../board-edits-context'
import { type CompareHeader, compareHeaderOfPayload, givenBoardMonth } from '../../months/board-month'
import { lockedSection } from '../../months/use-compare-section'
import { type BoardCompare, useSavedBoardCompare } from '../../months/use-saved-board-compare'
import type { DrawnMonth } from '../../payload/leadership-payload'
import { LeadershipBoardPage } from './leadership-board-page'
import { useSavedBoardMonth } from './use-saved-board-month'

type GivenLeadershipBoardProps = {
  readonly title: string
  readonly tag: string | null
  /** What the server bound for the board's source. */
  readonly data: unknown
}

type SavedLeadershipBoardProps = GivenLeadershipBoardProps & {
  /** The key of the source in the board's data. */
  readonly source: string
  readonly dashboardId: string
  readonly reads: LeadershipMonthReads
}

/** A board that can read other months. */
export function SavedLeadershipBoard({ title, tag, data, source, dashboardId, reads }: SavedLeadershipBoardProps) {
  const month = useSavedBoardMonth({ served: data, source, dashboardId, reads })
  // Depends on the drawn month alone, so a month object that is rebuilt because a read starts or
  // ends keeps the same header.
  const header = useMemo(() => compareHeaderOf(month.drawn), [month.drawn])
  const compare = useSavedBoardCompare({ header, source, dashboardId, reads })
  return <LeadershipBoardPage title={title} tag={tag} month={month} compare={compare} />
}

/** A board that shows only what it was given. */
export function GivenLeadershipBoard({ title, tag, data }: GivenLeadershipBoardProps) {
  const month = useMemo(() => givenBoardMonth(data), [data])
  const compare = useMemo(() => givenBoardCompare(compareHeaderOf(month.drawn)), [month])
  return <LeadershipBoardPage title={title} tag={tag} month={month} compare={compare} />
}

/**
 * Anything drawn that is not a board has no header, and the comparison then gets null.
 */
function compareHeaderOf(drawn: DrawnMonth): CompareHeader | null {
  return drawn.kind === 'board' ? compareHeaderOfPayload(drawn.data) : null
}

/**
 * Both sections are locked, and markStored does nothing because this variant stores no changes.
 */
function givenBoardCompare(header: CompareHeader | null): BoardCompare {
  return { tiles: lockedSection('tiles', header), waterfall: lockedSection('waterfall', header), markStored() {} }
}
