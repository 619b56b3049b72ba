import { type SourceEntries, workspaceSource } from './source-entry'

/** The sources that read the workspace's own tasks, clients and agents. */
export const WORKSPACE_SOURCES: SourceEntries = {
  'workload.distribution': workspaceSource('rows'),
  'agent.findings': workspaceSource('rows'),
  'agent.actions': workspaceSource('rows'),
  'financial.intelligence': workspaceSource('figure'),
  'predictive.churn_risk': workspaceSource('figure'),
  'predictive.capacity_risk': workspaceSource('figure'),
  'predictive.revenue_risk': workspaceSource('figure'),
  'agency.clients': workspaceSource('rows'),
  'agency.client_rollup': workspaceSource('rows'),
  'agency.client_health': workspaceSource('figure'),
}
