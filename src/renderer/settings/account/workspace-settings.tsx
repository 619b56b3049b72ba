/*
 * Shows three read-only pages: the workspace's details, its clients and its model settings. All of
 * them read through `useAccountRead` and draw their rows inside `AccountGroup`, but they differ in
 * how they treat a missing answer. The workspace page draws loading and failure itself, the
 * clients page reduces the reasons to loading or failed, and the models page passes them on
 * unchanged.
 */
import type { ModelSettings, WorkspaceDetails } from '../../../bridge/account/account-settings'
import { RetryButton } from '../../shared/controls/retry-button'
import { FormError } from '../../shared/fields/form-error'
import { PageNote, StatusRow, ValueRow } from '../page-pieces'
import { useFocusCard } from '../section'
import { dayLabel } from './account-labels'
import { AccountGroup, useAccountRead } from './account-page'

const WORKSPACE_COPY = {
  title: 'Workspace',
  name: 'Name',
  url: 'Address',
  timeZone: 'Time zone',
  weekStarts: 'Week starts on',
  loading: 'Loading…',
  loadFailed: "Couldn't load the workspace's settings.",
  ownersAndAdminsOnly: "Only owners and admins can see the workspace's settings.",
}
const CLIENTS_COPY = {
  title: 'Clients',
  loading: 'Loading…',
  loadFailed: "Couldn't load your clients.",
  empty: 'No clients yet',
  active: 'Active',
  inactive: 'Inactive',
}
const MODELS_COPY = {
  title: 'Models',
  defaultModel: 'Default model',
  ownGateway: "Runs through your workspace's own gateway",
  // A model called "x" reads "x (Vemra's default)".
  platformDefault: (model: string) => `${model} (Vemra's default)`,
  loading: 'Loading…',
  loadFailed: "Couldn't load the model settings.",
  ownersAndAdminsOnly: 'Only owners and admins can see the model settings.',
}

/**
 * Kept outside the components so that each render passes `useAccountRead` the same function.
 */
const readWorkspace = () => vemra.account.workspace()
const readModels = () => vemra.account.models()

async function readClients() {
  const answer = await vemra.calls.workspaceClients()
  // A refusal is logged and then returned like any other answer, so that the page can show it as a
  // failure with a retry.
  if (answer.status !== 'ok') console.warn('settings.clients_refused', { status: answer.status })
  return answer
}

export function WorkspaceSettings() {
  const { answer, notReady, retry } = useAccountRead({ read: readWorkspace, name: 'settings.workspace_failed' })
  const focusHeading = useFocusCard()
  // Loading is handled before `AccountGroup`, which would put the same text in a titled section.
  if (notReady === 'loading') {
    return (
      <PageNote>
        <span role="status">{WORKSPACE_COPY.loading}</span>
      </PageNote>
    )
  }
  // `notReady` is "failed" after a successful read too, since "ok" isn't one of the statuses it
  // passes on. Without the check on `answer`, a loaded page would show this error.
  if (!answer && notReady === 'failed') {
    return (
      <div className="flex flex-wrap items-center gap-4">
        <FormError>{WORKSPACE_COPY.loadFailed}</FormError>
        <RetryButton
          onClick={() => {
            // The focus moves first, because the retry brings back the loading note and removes
            // this button. Focus left on a removed button falls back to the document's body, and a
            // keyboard user would lose their place.
            focusHeading()
            retry()
          }}
        />
      </div>
    )
  }
  // What is left here is a loaded answer, "not-available" or "owners-and-admins-only". The last
  // two become notes in `AccountGroup`.
  return (
    <AccountGroup copy={WORKSPACE_COPY} notReady={notReady} retry={retry}>
      {answer && <WorkspaceRows workspace={answer.workspace} />}
    </AccountGroup>
  )
}

/**
 * A null address or week start leaves out its row. A week start of "monday" is shown as "Monday".
 */
function WorkspaceRows({ workspace: { name, url, timeZone, weekStart } }: { workspace: WorkspaceDetails }) {
  return (
    <>
      <ValueRow label={WORKSPACE_COPY.name} value={name} />
      {url !== null && <ValueRow label={WORKSPACE_COPY.url} value={url} />}
      <ValueRow label={WORKSPACE_COPY.timeZone} value={timeZone} />
      {weekStart !== null && <ValueRow label={WORKSPACE_COPY.weekStarts} value={dayLabel(weekStart)} />}
    </>
  )
}

export function ClientsSettings() {
  const { answer, notReady, retry } = useAccountRead({ read: readClients, name: 'settings.clients_failed' })
  // Any reason but loading becomes "failed", so "not-available" offers a retry here and not the
  // note about the web app. An empty list gets its own row, since an empty array would count as
  // children and leave the group blank.
  return (
    <AccountGroup copy={CLIENTS_COPY} notReady={notReady === 'loading' ? notReady : 'failed'} retry={retry}>
      {answer?.clients.length === 0 ? (
        <StatusRow>{CLIENTS_COPY.empty}</StatusRow>
      ) : (
        answer?.clients.map(({ id, name, isActive }) => (
          <ValueRow key={id} label={name} value={isActive ? CLIENTS_COPY.active : CLIENTS_COPY.inactive} />
        ))
      )}
    </AccountGroup>
  )
}

export function ModelsSettings() {
  // Both "not-available" and "owners-and-admins-only" reach `AccountGroup` as they are, and the
  // copy has wording for the second.
  const { answer, ...read } = useAccountRead({ read: readModels, name: 'settings.models_failed' })
  return (
    <AccountGroup copy={MODELS_COPY} {...read}>
      {answer && <ModelsReady models={answer.models} />}
    </AccountGroup>
  )
}

/**
 * The two flags are independent: a model can be marked as the default and also have the line about
 * the workspace's gateway.
 */
function ModelsReady({ models: { defaultModel, isPlatformDefault, onOwnGateway } }: { models: ModelSettings }) {
  return (
    <ValueRow
      label={MODELS_COPY.defaultModel}
      line={onOwnGateway ? MODELS_COPY.ownGateway : null}
      value={isPlatformDefault ? MODELS_COPY.platformDefault(defaultModel) : defaultModel}
    />
  )
}
