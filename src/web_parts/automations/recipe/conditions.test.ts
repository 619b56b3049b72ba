/*
 * Checks how stored conditions become the server's form, and how the builder keeps what it can't
 * show. The tables feed single entries to the translator, expecting either a condition with its
 * negation or a refusal with a reason. Whole lists are then checked for the position and wording
 * of their failures. The last tests take a stored condition through reading, editing and payload,
 * where values without a field must survive until their own field is edited.
 */
import { expect, test } from 'vitest'
import {
  conditionPayload,
  hasUnshowableParams,
  newCondition,
  storedCondition,
  withConditionField,
} from './builder-steps'
import { readDurationMs } from './condition-values'
import {
  firstConditionProblem,
  translateAutomationConditions,
  translateOne,
  unreadableConditionReason,
} from './translate-conditions'

/**
 * Has the form of a GUID. The refusals below use "Phase" in its place, which doesn't resolve to a
 * field.
 */
const FIELD = '0b7a1c52-7d0e-4a53-9f3e-1c2d3e4f5a6b'

// Each row holds the entry, the expected negation and the condition. The assignee row covers
// several rules at once: "any_user" is dropped as a placeholder, " u1 " is trimmed, and the agent
// is read beside the user. "Select" survives in a task name because typed text isn't filtered for
// placeholders.
test.each([
  [
    { key: 'assignee', params: { operator: 'is_not', user: ['any_user', ' u1 '], agentId: 'a1' } },
    true,
    {
      type: 'assignee',
      op: 'is_any_of',
      values: [
        { kind: 'user', userId: 'u1' },
        { kind: 'agent', agentId: 'a1' },
      ],
    },
  ],
  [
    { key: 'custom_field', params: { field: FIELD, values: ['a', 'b'] } },
    false,
    {
      ...{ type: 'custom_field', op: 'is_equal_to', fieldDefinitionId: FIELD, value: ['a', 'b'] },
    },
  ],
  [
    { key: 'priority', params: { priority: 'normal' } },
    false,
    { type: 'priority', op: 'is_equal_to', value: 'medium' },
  ],
  [
    { key: 'task_name_contains', params: { value: 'Select' } },
    false,
    { type: 'task_name', op: 'contains', value: 'Select' },
  ],
  [
    { key: 'time_estimate', params: { estimate: 'select', ms: 0 } },
    false,
    { type: 'time_estimate', op: 'is_equal_to', ms: 0 },
  ],
  [{ key: 'due_date', params: { date: '2026-03-04' } }, false, { type: 'due_date', op: 'is_on', date: '2026-03-04' }],
])('%o is translated', (entry, negate, condition) => {
  expect(translateOne(entry)).toEqual({ condition, negate })
})

// The entry also has a "key", as builder steps do, so this fixes that the server's form is
// recognised first and keeps the extra property.
test('a condition in the form of the server is taken as it is', () => {
  const entry = { type: 'status', op: 'is_any_of', values: ['done'], key: 'status' }
  expect(translateOne(entry)).toEqual({ condition: entry, negate: false })
})

test.each([
  [['status'], 'unknown_condition_shape', undefined],
  [{ key: 'weather' }, 'unknown_condition_key', undefined],
  [{ key: 'due_date', params: { operator: 'is_not', date: '2026-03-04' } }, 'unknown_operator', 'is_not'],
  [{ key: 'status', params: { status: ['done', 'any'] } }, 'unresolved_selection', 'status'],
  [{ key: 'status', params: { status: 'Very done' } }, 'invalid_value', 'Very done'],
  [{ key: 'priority', params: { priority: ['low', 'high'] } }, 'unsupported_multi_value', 'low,high'],
  [{ key: 'current_date_is', params: {} }, 'unresolved_selection', 'date'],
  [{ key: 'current_date_is', params: { relation: 'on', date: '2026-03-04' } }, 'invalid_value', 'relation on'],
  [{ key: 'custom_field', params: { field: 'Phase', value: 'x' } }, 'unresolved_selection', 'field'],
  [{ key: 'time_estimate', params: { estimate: '2h soon' } }, 'invalid_value', '2h soon'],
  [{ key: 'time_estimate', params: {} }, 'unresolved_selection', 'estimate'],
])('%o is refused: %s %s', (entry, reason, detail) => {
  // A row without a detail spreads undefined, which adds nothing, so only its reason is compared.
  expect(translateOne(entry)).toMatchObject({ reason, ...(detail && { detail }) })
})

// The new priority condition passes on its defaults and yields no error. The indexes 1 and 2
// therefore show that positions count the whole list, not just the failures.
test('every failing condition is listed, and the first is named', () => {
  const conditions = [newCondition('priority'), newCondition('status'), { key: 'weather' }]
  expect(translateAutomationConditions(conditions)).toMatchObject({
    errors: [
      { index: 1, key: 'status' },
      { index: 2, key: 'weather' },
    ],
  })
  expect(unreadableConditionReason(conditions)).toBe('The Status condition can’t be read · it names no status')
  // A value that is no list stands for one unreadable condition without a label, whereas
  // undefined, null and [] mean no conditions and so no problem.
  expect(firstConditionProblem({})).toMatchObject({ label: null })
  expect([undefined, null, []].map((value) => firstConditionProblem(value))).toEqual([null, null, null])
})

// Parts are added up: " 1h 30 min" gives 3,600,000 + 30 × 60,000 = 5,400,000. Plain numbers are
// taken as milliseconds and must be whole and not negative, so 0 passes while -5 and 1.5 give
// null.
test.each([
  ['2h', 7_200_000],
  [' 1h 30 min', 5_400_000],
  ['0.5s', 500],
  [0, 0],
  [-5, null],
  [1.5, null],
  ['', null],
  ['2 moons', null],
  [null, null],
])('the duration %o', (value, ms) => {
  expect(readDurationMs(value)).toBe(ms)
})

test('what the fields of a stored condition cannot show is kept until it is changed', () => {
  const params = { operator: 'is_any_of', users: ['u1', 'u2'], note: 'x' }
  const step = storedCondition({ key: 'assignee', params })
  if (!step) throw new Error('It has fields')
  // Two users are no single text, so the field shows blank, and "note" has no field at all. Either
  // one makes the condition unshowable.
  expect(step.params).toEqual({ operator: 'is_any_of', user: '' })
  expect(hasUnshowableParams(step, {})).toBe(true)
  // Changing the operator replaces that one param and leaves both users in place.
  expect(conditionPayload(withConditionField(step, 'operator', 'is_not')).params).toEqual({
    ...params,
    operator: 'is_not',
  })
  // Changing the user removes every alias of that slot, "users" included. Otherwise the old list
  // would be stored beside the new value.
  expect(conditionPayload(withConditionField(step, 'user', 'any_user')).params).toEqual({
    ...{ operator: 'is_any_of', note: 'x' },
    user: 'any_user',
  })
  const plain = storedCondition({ key: 'priority', params: { operator: 'is_not', priority: 'high' } })
  expect(plain && hasUnshowableParams(plain, {})).toBe(false)
})

// With no statuses loaded, any text may be a valid one, so nothing counts as hidden. Once a list
// is there, "sent" must be in it.
test.each([
  [[], false],
  [['done', 'sent'], false],
  [['done'], true],
])('where the statuses are %j, a condition for "sent" holds more than is shown: %s', (statuses, isHidden) => {
  const step = storedCondition({ key: 'status', params: { status: 'sent' } })
  const options = statuses.map((value) => ({ value, label: value }))
  expect(step && hasUnshowableParams(step, { scopeStatuses: { options } })).toBe(isHidden)
})
