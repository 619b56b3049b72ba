import type { Workspace } from '../company/create-company'
import { defineStore, type PlatformState } from '../state'
import { seedWorkspace } from './seed/seed-workspace'
import type { WorkspaceTasks } from './task-model'

const byWorkspace = defineStore(() => new Map<string, WorkspaceTasks>())

/** A workspace's places and tasks, seeded on first use. Without `workspace`, the company's main one. */
export function taskStore(state: PlatformState, workspace: Workspace = state.company.workspaces.tidewell) {
  const stores = byWorkspace(state)
  const store = stores.get(workspace.id) ?? seedWorkspace(state, workspace)
  stores.set(workspace.id, store)
  return store
}
