/*
 * Runs a fixed list of rules over one surface and joins the issues they return into a single flat
 * list, in the order of the rules.
 */
import { a2uiWeeklyGridIssues } from '../../blocks/weekly-grid/grid-issues'
import type { A2uiSpecIssue } from '../../contract/surface-spec'
import type { A2uiSurface } from '../catalogue/component-schema'
import { a2uiCardIssues } from './card-rules'
import { a2uiEntryIssues } from './entry-rules'
import { a2uiInsightsIssues } from './insights-rule'
import { a2uiSectionIssues } from './section-rule'
import { a2uiTileLinkIssues } from './tile-links'

type ProfileRule = (surface: A2uiSurface) => readonly A2uiSpecIssue[]

/** What a well-formed board still can't do. A rule joins with a line. */
const PROFILE_RULES: readonly ProfileRule[] = [
  a2uiEntryIssues,
  a2uiCardIssues,
  a2uiInsightsIssues,
  ({ components }) => a2uiSectionIssues(components),
  a2uiTileLinkIssues,
  a2uiWeeklyGridIssues,
]

export function validateProfile(surface: A2uiSurface): readonly A2uiSpecIssue[] {
  // No rule stops the next, so a surface that breaks several gets all their issues at once; an
  // empty array means that no rule objected.
  return PROFILE_RULES.flatMap((rule) => rule(surface))
}
