import type { DesktopApi } from '../../../bridge/contract'
import { DASHBOARD_NAME_MAX_LENGTH } from '../../../bridge/dashboards/dashboard-name'
import { DASHBOARD_MENU_COPY } from './dashboard-menu-copy'

type RenameAnswer = Awaited<ReturnType<DesktopApi['dashboards']['rename']>>
type DeleteAnswer = Awaited<ReturnType<DesktopApi['dashboards']['delete']>>
/** What both dialogs treat alike. Null: the call threw. */
type SharedAnswer = Exclude<
  RenameAnswer | DeleteAnswer,
  { status: 'ok' } | { status: 'name-refused' } | { status: 'last-dashboard' }
> | null

/** Why a dialog stays open, and what it offers. */
export type Problem =
  /** It may work on a retry. */
  | { readonly kind: 'again'; readonly text: string }
  /** It can't be done. `gone`: the dashboard no longer exists for the person. */
  | { readonly kind: 'final'; readonly text: string; readonly gone?: true }
  /** Only the web app can do it. */
  | { readonly kind: 'web'; readonly text: string }
  /** The sign-in or the workspace changed: the dialog closes. */
  | { readonly kind: 'lost' }

/** How a dialog ended, for the dashboards area. */
export type ChangeOutcome =
  | { readonly kind: 'closed' | 'deleted' | 'gone' | 'reread' }
  | { readonly kind: 'renamed'; readonly name: string; readonly updatedAt: string }

type Words = { readonly failed: string; readonly notAvailable: string }

export const RENAME_WORDS: Words = {
  failed: DASHBOARD_MENU_COPY.renameFailed,
  notAvailable: DASHBOARD_MENU_COPY.renameNotAvailable,
}
export const DELETE_WORDS: Words = {
  failed: DASHBOARD_MENU_COPY.deleteFailed,
  notAvailable: DASHBOARD_MENU_COPY.deleteNotAvailable,
}

export function changeProblem(answer: SharedAnswer, words: Words): Problem {
  switch (answer?.status) {
    case undefined:
    case 'unavailable':
      return { kind: 'again', text: words.failed }
    case 'not-owner':
      return { kind: 'final', text: DASHBOARD_MENU_COPY.notOwner }
    case 'not-found':
      return { kind: 'final', text: DASHBOARD_MENU_COPY.gone, gone: true }
    case 'not-available':
      return { kind: 'web', text: words.notAvailable }
    default:
      return { kind: 'lost' }
  }
}

export function closingOutcome(problem: Problem | null): ChangeOutcome {
  if (problem === null || problem.kind === 'lost') return { kind: 'closed' }
  return { kind: problem.kind === 'final' && problem.gone ? 'gone' : 'reread' }
}

/** What is wrong with the name as it was typed. */
export function nameProblem(typed: string): string | null {
  const { length } = typed.trim()
  if (length === 0) return DASHBOARD_MENU_COPY.nameEmpty
  return length > DASHBOARD_NAME_MAX_LENGTH ? DASHBOARD_MENU_COPY.nameTooLong(length) : null
}
