/*
 * Opens and closes bodies that read a stored file through the hook, while one query provider stays
 * mounted around them so that the cache outlives each body. Downloads take prepared responses in
 * order, and the output shows the data, the error's message or "loading". Synchronous checks prove
 * what appears before any new download has settled.
 */
import { act, render, screen } from '@testing-library/react'
import { test } from 'vitest'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'
import type { ReaderFetch } from './doc-body-context'
import { sampleDocument } from './sample-document'
import { useKeptDocumentFile } from './use-kept-document-file'

type BodyProps = { confirmed?: boolean; updatedAt?: string }

/**
 * Without an id the header is absent, and the hook then keeps the copy as unverified.
 */
const file = (text: string, documentId?: string) =>
  new Response(text, { headers: documentId ? { 'x-cortex-document-id': documentId } : {} })

function Body({ confirmed = true, updatedAt = 'v1', fetchSource }: BodyProps & { fetchSource: ReaderFetch }) {
  const access = { confirmed, checkFailed: !confirmed }
  const doc = sampleDocument({ updatedAt })
  const { data, error } = useKeptDocumentFile({ doc, access, fetchSource }, (response) => response.text())
  return <output>{data ?? error?.message ?? 'loading'}</output>
}

/** One reader, in which bodies open and close. Each download takes the next answer. */
function openReader(...answers: Response[]) {
  // A download beyond the prepared answers gets a 500, so it can't pass for a good one.
  const fetchSource = async () => answers.shift() ?? new Response(null, { status: 500 })
  const reader = (props: BodyProps | null) => (
    <WorkspaceQueryProvider workspaceId="w">
      {props && <Body {...props} fetchSource={fetchSource} />}
    </WorkspaceQueryProvider>
  )
  const { rerender } = render(reader({}))
  return {
    change: (props: BodyProps) => rerender(reader(props)),
    async reopen(props: BodyProps) {
      // Awaiting `act` lets the closed body's cleanup finish, including the microtask that drops
      // entries, before the next body opens.
      await act(async () => rerender(reader(null)))
      rerender(reader(props))
    },
  }
}

test('a kept file outlasts a rename, and shows at once when it is opened again', async () => {
  const { change, reopen } = openReader(file('first', 'd1'))
  await screen.findByText('first')
  // The open body holds on to the version it opened with, so "v2" starts no download. Reopening
  // with the default "v1" then finds the same cache key.
  change({ updatedAt: 'v2' })
  screen.getByText('first')
  await reopen({})
  screen.getByText('first')
})

test.each([
  { why: 'access is refused', named: 'd1', confirmed: false, next: file('second', 'd1'), shows: 'second' },
  { why: 'it named no document', named: undefined, confirmed: true, next: file('second'), shows: 'second' },
  { why: 'access is lost', named: 'd1', confirmed: false, next: new Response('', { status: 403 }), shows: /_403$/ },
  { why: 'the check fails', named: 'd1', confirmed: false, next: new Response('', { status: 502 }), shows: /_502$/ },
])('an earlier copy never shows when $why', async ({ named, confirmed, next, shows }) => {
  const { reopen } = openReader(file('first', named), next)
  await screen.findByText('first')
  await reopen({ confirmed })
  // The earlier copy must already be hidden here, before the next answer arrives. For a refusal,
  // the error code ends in the response's status.
  screen.getByText('loading')
  await screen.findByText(shows)
})

test('the bytes of another document are not read', async () => {
  // The document's id is "d1", so the header "d2" makes the download throw before the body is
  // read.
  openReader(file('secret', 'd2'))
  await screen.findByText('cortex_source_document_mismatch')
})
