/*
 * Builds the schemas for the card and form nodes of a board, each through nodeSchema, which adds
 * the id, the "component" literal and the tags, and refuses undeclared properties. Length limits
 * come partly from the shared field schemas and partly from the constants here. Cards point at
 * other components or actions by id, while the two input nodes bind to a "/form/" path. Only
 * Insights needs a rule across its own entries, so it alone carries a refinement.
 */
import { z } from 'zod'
import { isUuid } from '../../../../bridge/is-uuid'
import {
  actionIdSchema,
  componentIdSchema,
  formBindingSchema,
  labelSchema,
  nodeSchema,
  reportIssue,
  titleSchema,
  widthSchema,
} from './shared-properties'

const A2UI_CALL_BOARD_PARTS = ['all', 'figures', 'trend', 'table'] as const
const A2UI_INSIGHTS_MAX_CITES = 20
const A2UI_PLACEHOLDER_MAX_LENGTH = 200
const A2UI_MAX_CHOICE_OPTIONS = 50
const CHOICE_VALUE_MAX_LENGTH = 60

const width = widthSchema.optional()

export const notesPanelNode = nodeSchema('NotesPanel', { title: titleSchema, width })

export const callBoardNode = nodeSchema('CallBoard', {
  title: titleSchema,
  scorecardId: z.string().refine(isUuid, 'a scorecard id is a UUID'),
  part: z.enum(A2UI_CALL_BOARD_PARTS).optional(),
  width,
})

export const insightsNode = nodeSchema('Insights', {
  /** The figure cards that its sentences talk about. */
  cites: z.array(componentIdSchema).min(1).max(A2UI_INSIGHTS_MAX_CITES),
  title: titleSchema.optional(),
  width,
}).superRefine(({ cites }, context) => {
  for (const [index, id] of cites.entries()) {
    // indexOf gives the first place of an id, so only the repeats fail: in ["a", "b", "a"] the
    // last "a" sits at 2 but is found at 0, and the issue lands on ["cites", 2].
    if (cites.indexOf(id) === index) continue
    reportIssue(context, ['cites', index], `"${id}" is cited twice — name each card once`)
  }
})

/** It has no width: what somebody approves takes a full row. */
export const actionCardNode = nodeSchema('ActionCard', { title: titleSchema, actionId: actionIdSchema })

export const buttonNode = nodeSchema('Button', {
  label: labelSchema,
  actionId: actionIdSchema,
  variant: z.enum(['primary', 'neutral']).optional(),
  width,
})

export const textFieldNode = nodeSchema('TextField', {
  label: labelSchema,
  value: formBindingSchema,
  placeholder: z.string().min(1).max(A2UI_PLACEHOLDER_MAX_LENGTH).optional(),
  inputType: z.enum(['text', 'email', 'number']).optional(),
  width,
})

export const choicePickerNode = nodeSchema('ChoicePicker', {
  label: labelSchema,
  value: formBindingSchema,
  options: z
    .array(z.strictObject({ value: z.string().min(1).max(CHOICE_VALUE_MAX_LENGTH), label: labelSchema }))
    .min(2)
    .max(A2UI_MAX_CHOICE_OPTIONS),
  width,
})
