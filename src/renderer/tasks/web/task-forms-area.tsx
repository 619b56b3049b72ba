/*
 * Shows the forms of one list in the web app's own forms page, loaded on demand. A read fetches
 * the forms answer and waits for the web app's origin. The raw answer is then primed for the page,
 * and the shared page states mount the page under a key of list and shown read, so a newly shown
 * read starts it afresh.
 */
import { useLayoutEffect } from 'react'
import type { TaskPageRequest } from '../../../bridge/tasks/task-web-routes'
import type { WebAnswer } from '../../../bridge/web-answer'
import { primeTaskPage } from '../../../web_parts/runtime/relay/task-page-family'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useRefreshOnWebChange } from '../../shared/web/web-signals'
import { learnWebOrigin, webOriginKnown } from '../../shared/web-origin'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import type { TasksAnswer } from '../common/use-tasks-read'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { PageSkeleton, TaskWebPageStates } from './task-web-page-states'
import { answerOf, neverNotFound, useTaskPageRead } from './use-task-page-read'

const WebListForms = lazyComponent(
  async () => (await import('../../../web_parts/tasks/forms/web-list-forms')).WebListForms,
)
/**
 * The same object is sent and primed, so an answer is filed under exactly the request that fetched
 * it. It names no list: the list reaches the page only as a prop.
 */
const FORMS_REQUEST: TaskPageRequest = { method: 'GET', path: '/api/forms', body: null }
const WORDS = {
  failedTitle: TASK_PAGES_COPY.formsFailedTitle,
  notAvailableTitle: TASK_PAGES_COPY.formsNotAvailableTitle,
  notAvailable: TASK_PAGES_COPY.formsNotAvailable,
}

type FormsAreaProps = { readonly userId: string; readonly listId: string; readonly listName: string }

/** The Forms tab of a list. */
export function TaskFormsArea({ userId, listId, listName }: FormsAreaProps) {
  const workspaceKey = useInboxScope(userId).key
  // The list is part of the read's name although the request doesn't carry it, so opening another
  // list counts as a new read.
  const read = useTaskPageRead({ userId, parts: ['forms', listId], read: readFormsOpen })
  useRefreshOnWebChange(read.refresh)

  // The answer also serves the page's own first read. A layout effect, because the page asks in its first effect.
  const answer = read.state.status === 'ready' ? read.state.data : null
  // React runs a commit's layout effects before its passive ones, so this parent is ahead of its
  // child here. What primeTaskPage returns becomes the effect's cleanup.
  useLayoutEffect(() => (answer ? primeTaskPage(FORMS_REQUEST, answer) : undefined), [answer])
  return (
    <TaskWebPageStates name="forms" read={read} words={WORDS} skeleton={<FormsSkeleton />}>
      {(_forms, shownRead) => (
        <WebListForms
          key={`${listId}:${shownRead}`}
          listId={listId}
          listName={listName}
          workspaceId={workspaceKey ?? listId}
          fallback={<FormsSkeleton />}
        />
      )}
    </TaskWebPageStates>
  )
}

/** The page's links need the web app's address. */
async function readFormsOpen(): Promise<TasksAnswer<WebAnswer>> {
  // Both run side by side, and a rejection of either one rejects the read.
  const [answer] = await Promise.all([vemra.tasks.webRequest(FORMS_REQUEST), learnWebOrigin()])
  // The origin is checked separately, so even a good forms answer counts as unavailable without
  // it.
  if (!webOriginKnown()) return { status: 'unavailable', retryAfterMs: null }
  // The reader passes over the parsed body and gives back the whole answer, because priming needs
  // it in that form.
  return neverNotFound(answerOf(answer, () => answer, 'The forms could not be read'))
}

function FormsSkeleton() {
  return <PageSkeleton label={TASK_PAGES_COPY.loadingForms} />
}
