/*
 * Joins the first page with the later pages into one list without duplicates. Each new first page
 * or base is handed to the reader in an effect, and the reader sends its state back through
 * `setState`. The base, made of the workspace and the query, ties the later pages to their list.
 */
import { useEffect, useMemo, useState } from 'react'
import type { CallListItem, CallListPage } from '../../../../bridge/calls/call-list'
import { queryOf } from '../filters/calls-filters'
import { createMoreReader, type LaterPage, NOTHING_MORE } from './create-more-reader'

export type CallsMore = ReturnType<typeof useCallsMore>

/**
 * One shared array, so that the memo of `items` holds while there are no later pages.
 */
const NO_PAGES: readonly LaterPage[] = []

/** All calls loaded so far, and a way to load more. */
export function useCallsMore(workspace: string | null, firstPage: CallListPage | null) {
  const [state, setState] = useState(NOTHING_MORE)
  const [reader] = useState(() => createMoreReader(readLaterPage, setState))
  const base = firstPage && baseOf(workspace, firstPage)

  useEffect(() => reader.show(base, firstPage), [reader, base, firstPage])
  useEffect(() => {
    reader.start()
    return reader.stop
  }, [reader])

  // The reader hears of a new base only after the render, so until then its state still belongs to
  // the previous list and is ignored.
  const { status, busy, pages: held } = state.base === base ? state : NOTHING_MORE
  const pages = firstPage?.result.nextCursor ? held : NO_PAGES
  const items = useMemo(() => mergeCallPages(firstPage?.result.items ?? [], pages), [firstPage, pages])
  return {
    items,
    hasMore: Boolean((pages.at(-1)?.page ?? firstPage)?.result.nextCursor),
    status,
    busy,
    loadMore: reader.loadMore,
    rereadLoaded: reader.rereadLoaded,
  }
}

/** The same for every read of the same query. */
function baseOf(workspace: string | null, { tab, capture, month, tag, client }: CallListPage): string {
  return JSON.stringify([workspace, tab, capture, month, tag, client])
}

/**
 * A refusal and an exception both give null: a load then becomes "failed", and a reread keeps the
 * old pages.
 */
async function readLaterPage(first: CallListPage, cursor: string): Promise<CallListPage | null> {
  try {
    const answer = await vemra.calls.list(queryOf(first.tab, first, cursor))
    if (answer.status === 'ok') return answer.page
    console.warn('calls.list_more_refused', { status: answer.status })
  } catch (error) {
    console.error('calls.list_more_failed', error)
  }
  return null
}

/** A call that moved to the next page between two reads is listed once, at its first position. */
function mergeCallPages(first: readonly CallListItem[], later: readonly LaterPage[]): readonly CallListItem[] {
  if (later.length === 0) return first
  // A map keeps insertion order: pages with ids [1, 2] and [2, 3] give [1, 2, 3], with 2 as the
  // first page has it.
  const calls = new Map(first.map((call) => [call.id, call]))
  for (const { page } of later) {
    for (const call of page.result.items) if (!calls.has(call.id)) calls.set(call.id, call)
  }
  return [...calls.values()]
}
