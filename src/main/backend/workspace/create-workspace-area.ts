import type { WorkspaceChoice, WorkspaceState } from '../../../bridge/account/workspace-choice'
import type { WorkspaceChoiceStore } from './create-workspace-choice'

/** The workspace choice as pages see and change it. */
export function createWorkspaceArea(workspace: WorkspaceChoiceStore) {
  const stateOf = (choice: WorkspaceChoice): WorkspaceState => ({ status: 'ready', ...choice })
  return {
    getState: () => stateOf({ chosen: workspace.get(), options: workspace.options() }),
    onStateChanged: (listener: (state: WorkspaceState) => void) =>
      workspace.onChanged((choice) => listener(stateOf(choice))),
    choose: workspace.choose,
  }
}
