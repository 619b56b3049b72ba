import { type SourceEntries, workspaceSource } from './source-entry'

/** The sources that read the workspace's own tasks, clients and agents. */
export const WORKSPACE_SOURCES: SourceEntries = {
  'workload.distribution': workspaceSource(),
  'agent.findings': workspaceSource(),
  'agent.actions': workspaceSource(),
  'financial.intelligence': workspaceSource(),
  'predictive.churn_risk': workspaceSource(),
  'predictive.capacity_risk': workspaceSource(),
  'predictive.revenue_risk': workspaceSource(),
  'agency.clients': workspaceSource(),
  'agency.client_rollup': workspaceSource(),
  'agency.client_health': workspaceSource(),
}
