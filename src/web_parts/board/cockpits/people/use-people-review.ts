/*
 * Reads the people review through the app's query layer and folds the query's state into loading,
 * unavailable or ready. readPeopleReview fetches the answer and throws when its shape is wrong;
 * peopleReviewFailureOf turns a thrown error into a message and says whether to offer a retry. An
 * unavailable status in the answer itself is data and not an error, so it keeps the texts it was
 * served with.
 */
import { queryKeys } from '../../../runtime/query/query-keys'
import { useAppQuery } from '../../../runtime/query/use-app-query'
import { useWorkspaceId } from '../../../runtime/query/workspace-query-provider'
import { type BoardFetch, useBoardFetch } from '../../contract/board-fetch'
import { ROLE_PERFORMANCE_OTHER_WORKSPACE } from '../role-performance/role-performance-copy'
import { type CockpitFacing, CockpitReadFailed, fetchCockpitRead } from '../shared/read-cockpit'
import { PEOPLE_REVIEW_FAILED_TITLE, PEOPLE_REVIEW_NOT_ALLOWED, PEOPLE_REVIEW_REQUEST_FAILED } from './people-copy'
import { type PeopleReviewAnswer, type PeopleReviewView, peopleReviewPayloadSchema } from './people-review-view'

export const COCKPIT_PEOPLE_REVIEW_ENDPOINT = '/api/cockpit/people-review'

type Retry = () => void

export type PeopleReviewRead =
  | { readonly status: 'loading' }
  | {
      readonly status: 'unavailable'
      readonly reason: string
      readonly title: string
      readonly message: string
      /** Null where another try can't help. */
      readonly retry: Retry | null
    }
  | { readonly status: 'ready'; readonly view: PeopleReviewView; readonly retry: Retry }

/** The month makes the review be read anew when it turns; the answer holds all months. */
export function useCockpitPeopleReview(facing: CockpitFacing, month: string): PeopleReviewRead {
  const send = useBoardFetch()
  const workspaceId = useWorkspaceId()
  const { data, error, isFetching, refetch } = useAppQuery({
    queryKey: queryKeys.cockpit.peopleReview(workspaceId, facing, month),
    queryFn: ({ signal }) => readPeopleReview(send, workspaceId, facing, signal),
    retry: false,
  })
  const retry = () => void refetch()
  // A retry after a failure or an unavailable answer shows loading at once, while a ready view
  // without an error stays on screen as it is read again.
  if (isFetching && (error || data?.status !== 'ready')) return { status: 'loading' }
  // Tested before data, since a failed refetch can leave the earlier answer in place; the failure
  // is what gets shown.
  if (error) {
    const { message, canRetry } = peopleReviewFailureOf(error)
    const title = PEOPLE_REVIEW_FAILED_TITLE
    return { status: 'unavailable', reason: 'failed', title, message, retry: canRetry ? retry : null }
  }
  // Served answers get a retry whether they are ready or unavailable; only the error branch above
  // can withhold it.
  return data ? { ...data, retry } : { status: 'loading' }
}

async function readPeopleReview(
  send: BoardFetch,
  workspaceId: string,
  facing: CockpitFacing,
  signal: AbortSignal,
): Promise<PeopleReviewAnswer> {
  const answer = await fetchCockpitRead(send, COCKPIT_PEOPLE_REVIEW_ENDPOINT, facing, workspaceId, signal)
  const payload = peopleReviewPayloadSchema.safeParse(answer)
  // A plain Error carries no status, so a mismatch ends in the general failure message with a
  // retry.
  if (!payload.success) throw new Error('people review answer did not match its schema')
  return payload.data.peopleReview
}

export function peopleReviewFailureOf(error: Error): { readonly message: string; readonly canRetry: boolean } {
  // Null for errors that aren't a failed cockpit read, such as a schema mismatch. Null differs
  // from 404, so those can be retried.
  const status = error instanceof CockpitReadFailed ? error.status : null
  if (status === 403) return { message: PEOPLE_REVIEW_NOT_ALLOWED, canRetry: false }
  if (status === 409) return { message: ROLE_PERFORMANCE_OTHER_WORKSPACE, canRetry: false }
  // The app answers so for reads that it doesn't have.
  return { message: PEOPLE_REVIEW_REQUEST_FAILED, canRetry: status !== 404 }
}
