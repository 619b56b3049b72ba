/*
 * Checks the one line that runDetail gives for a run, through a table of partial runs and the text
 * expected for each. A row holds only the fields that matter to it and is laid over a succeeded
 * run, and the rows share one rule, which supplies the tag for the tag error.
 */
import { expect, test } from 'vitest'
import type { AutomationRun } from '../recipe/automation-requests'
import type { AutomationRule } from '../recipe/recipe'
import { runDetail } from './run-words'

/**
 * The blank first tag and the spaces around the second are deliberate input: [' ', ' Echo '] must
 * come out as Echo.
 */
const RULE: AutomationRule = {
  ...{
    id: 'r',
    name: null,
    enabled: true,
    listId: null,
    folderId: null,
    spaceId: null,
    inherited: false,
    updatedAt: '',
  },
  recipe: { trigger: { key: 'comment_added' }, actions: [{ key: 'update_tags', params: { values: [' ', ' Echo '] } }] },
}
const effects = [{ label: 'Followers', to: '1' }, { label: 'Status', to: 'Done' }, { label: 'Comment' }]

// The code 'constructor' is a name that plain objects inherit, so a lookup that didn't check for
// own keys would find a function there instead of falling back.
test.each<[Partial<AutomationRun>, string | null]>([
  [{ outcome: 'Failed' }, "The automation couldn't finish this run"],
  [{ outcome: 'Failed', error: 'missing_comment' }, 'A required setting is missing'],
  [{ outcome: 'Failed', error: 'constructor' }, "The automation couldn't finish this run"],
  [{ outcome: 'Failed', error: 'tags_field_not_found' }, 'Couldn\'t add tag "Echo" · the Tags field isn\'t available'],
  [{ outcome: 'Skipped', skipReason: 'loop_guard' }, 'Stopped to prevent an automation loop'],
  [{ outcome: 'Skipped', skipReason: 'quiet_hours' }, 'quiet_hours'],
  [{ outcome: 'Skipped' }, null],
  [{ details: { effects } }, 'Added 1 follower, set Status to Done and added a comment'],
  [
    {
      details: {
        trigger: { kind: 'status_changed', from: 'To do', to: 'Done' },
        effects: [{ label: 'Priority', to: 'Low' }],
      },
    },
    'Status To do → Done · then set Priority to Low',
  ],
  [{ details: { trigger: { kind: 'status_changed', from: 'To do' }, effects: [] } }, 'Status changed'],
  [{ details: { trigger: { kind: 'label_added', value: 'Echo' }, effects: [] } }, 'Added tag "Echo"'],
  [{ details: { effects: [] } }, null],
])('the run %o reads: %s', (run, line) => {
  // The row is spread last, so its outcome replaces 'Succeeded'.
  expect(runDetail({ id: '1', outcome: 'Succeeded', startedAt: '', ...run }, RULE)).toBe(line)
})
