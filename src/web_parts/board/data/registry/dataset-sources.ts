import { type SourceEntries, workspaceSource } from './source-entry'

const agentDataset = workspaceSource({
  workspaceBoundParams: [{ param: 'client_id', kind: 'client' }],
  payloadIgnoresBlockShape: true,
})

/** The sources whose payload is a table. */
export const DATASET_SOURCES: SourceEntries = {
  'dataset.user': workspaceSource({ origin: 'file', honoursDateRange: true, payloadIgnoresBlockShape: true }),
  'dataset.sample': workspaceSource({ origin: 'sample', payloadIgnoresBlockShape: true }),
  'dataset.table': agentDataset,
  'dataset.metric': agentDataset,
  'dataset.trend': agentDataset,
  'list.tasks': workspaceSource({ payloadIgnoresBlockShape: true }),
}
