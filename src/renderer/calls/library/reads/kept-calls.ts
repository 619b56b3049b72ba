import { useEffect } from 'react'
import type { CallListPage, CallsTab } from '../../../../bridge/calls/call-list'
import { createKeptSlot } from '../../../shared/reads/create-kept-slot'
import type { CallsFilters } from '../filters/calls-filters'
import type { CallsQuestion, CallsRequest, FirstPageState, ShownPage } from './create-first-page-reader'

/** The first page that the library showed last, with what it was asked for. */
type KeptCalls = { readonly tab: CallsTab; readonly filters: CallsFilters; readonly page: CallListPage }

export const keptCalls = () => createKeptSlot<KeptCalls>()

export function questionOf(request: CallsRequest, attempt: number): CallsQuestion {
  const { workspace, tab, filters } = request
  return { key: JSON.stringify([workspace, tab, filters, attempt]), request }
}

/** What a new library shows before it has asked anything. */
export function seedOf(
  kept: KeptCalls | undefined,
  workspace: string | null,
): FirstPageState & { readonly question: CallsQuestion | null } {
  if (!kept || workspace === null) return { question: null, landed: null, shown: null, keepFromRead: 0 }
  const { page, ...asked } = kept
  const request = { workspace, ...asked }
  const question = questionOf(request, 0)
  return {
    question,
    landed: { key: question.key, answer: { status: 'ok', page } },
    shown: { ...request, page, read: 0 },
    keepFromRead: 0,
  }
}

/** Keeps what is shown for the next visit, but nothing that has been overtaken by a change. */
export function useKeepCallsPage(
  slot: ReturnType<typeof keptCalls> | undefined,
  shown: ShownPage | null,
  workspace: string | null,
  keepFromRead: number,
) {
  useEffect(() => {
    if (!shown || shown.read < keepFromRead) slot?.forget()
    else if (shown.workspace === workspace) {
      slot?.keep(workspace, { tab: shown.tab, filters: shown.filters, page: shown.page })
    }
  }, [slot, shown, workspace, keepFromRead])
}
