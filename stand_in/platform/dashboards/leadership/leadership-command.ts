import type {
  LeadershipBoardEditing,
  LeadershipBoardSource,
} from '../../../../src/web_parts/board/leadership/payload/leadership-source'
import type { Command } from '../../domain'
import { defineStore, type PlatformState } from '../../state'

/**
 * The web app's boards can be changed, and bring the record that this takes. The desktop app is sent none. With one, its
 * cells take a value, and the save is refused.
 */
const editable = defineStore(() => ({ isOn: false }))

export function isEditable(state: PlatformState): boolean {
  return editable(state).isOn
}

export function editingOf(source: LeadershipBoardSource): LeadershipBoardEditing {
  return { ...source, dashboardId: 'leadership', spreadsheetId: 'tidewell-planning', clearedOverrides: [] }
}

const MODES = {
  editable: 'Leadership boards bring what it takes to change them. Read them again.',
  'read-only': 'Leadership boards are only to be read.',
}

export const leadershipCommand: Command = {
  usage: 'leadership <editable|read-only>',
  help: 'the cells of leadership boards take a value, whose save the app then refuses',
  run([mode = ''], state) {
    if (!Object.hasOwn(MODES, mode)) return null
    editable(state).isOn = mode === 'editable'
    return MODES[mode as keyof typeof MODES] // `hasOwn` has just checked it.
  },
}
