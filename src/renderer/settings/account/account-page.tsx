// What the account's pages share: one read per visit, and what stands in the page's place until it has answered.
import type { ReactNode } from 'react'
import type { Refusal } from '../../../bridge/service-answer'
import { useOpenOnWebAllowed } from '../open-on-web'
import { PageNote, StatusRow } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import { Section } from '../section'
import { useSettingsRead } from '../use-settings-read'

const NOT_SHARED_COPY = "This page isn't available in the desktop app yet. You can find it in the web app."

type Answer = { readonly status: 'ok' | 'owners-and-admins-only' | Refusal['status'] }
type Ok<Given> = Extract<Given, { readonly status: 'ok' }>
type NotReady = 'loading' | 'failed' | 'not-available' | 'owners-and-admins-only'

type ReadOptions<Given> = {
  /** The same function on every render. */
  readonly read: () => Promise<Given>
  readonly name: string
  /** Whether a page that has loaded also offers "Open on the web". By default it does. */
  readonly opensOnWeb?: (answer: Ok<Given>) => boolean
}

/** `answer` is null until the read is "ok", and `notReady` then says why. */
export function useAccountRead<Given extends Answer>({ read, name, opensOnWeb = () => true }: ReadOptions<Given>) {
  const { view, retry } = useSettingsRead({ read, name })
  const status = view.status === 'done' ? view.result.status : view.status
  const answer = view.status === 'done' && isOk(view.result) ? view.result : null
  useOpenOnWebAllowed(answer !== null && opensOnWeb(answer))

  const hasOwnView = status === 'loading' || status === 'not-available' || status === 'owners-and-admins-only'
  const notReady: NotReady = hasOwnView ? status : 'failed'
  return { answer, notReady, retry }
}

function isOk<Given extends Answer>(answer: Given): answer is Ok<Given> {
  return answer.status === 'ok'
}

type PageCopy = {
  readonly title: string
  readonly loading: string
  readonly loadFailed: string
  readonly ownersAndAdminsOnly?: string
}
type AccountGroupProps = { copy: PageCopy; notReady: NotReady; retry: () => void; children: ReactNode }

/** The page's first group with its rows, or, while there are none, the reason why. */
export function AccountGroup({ copy, notReady, retry, children }: AccountGroupProps) {
  if (notReady === 'not-available') return <PageNote>{NOT_SHARED_COPY}</PageNote>
  if (notReady === 'owners-and-admins-only' && copy.ownersAndAdminsOnly) {
    return <PageNote>{copy.ownersAndAdminsOnly}</PageNote>
  }
  return (
    <Section title={copy.title} titleHidden>
      {children ||
        (notReady === 'loading' ? (
          <StatusRow>{copy.loading}</StatusRow>
        ) : (
          <ReadFailed message={copy.loadFailed} onRetry={retry} />
        ))}
    </Section>
  )
}
