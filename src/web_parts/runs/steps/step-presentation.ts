/*
 * Gives a step type its icon, tone and label, and a tone its text class. The icons are made once,
 * when the module loads, so repeated lookups hand out the same components. Types are free text, so
 * one that isn't in the map gets the fallback.
 */
import { Check, CircleAlert, CircleDot, Flag, Play, SkipForward, Sparkles, Wrench } from 'lucide-react'
import { makeIcon } from '../../kit/icons/make-icon'

/** For a step that tells a person nothing. */
export const UNINFORMATIVE_LABEL = 'Working'

export type StepTone = 'accent' | 'success' | 'danger' | 'caution' | 'neutral'
type Presentation = { readonly Icon: ReturnType<typeof makeIcon>; readonly tone: StepTone; readonly label: string }

/**
 * `currentStepLabel` turns this label into null, so an unknown type leaves the wording to the
 * caller.
 */
const FALLBACK: Presentation = { Icon: makeIcon(CircleDot), tone: 'neutral', label: UNINFORMATIVE_LABEL }

const PRESENTATIONS = new Map<string, Presentation>([
  ['run_start', { Icon: makeIcon(Play), tone: 'neutral', label: 'Started' }],
  ['model_call', { Icon: makeIcon(Sparkles), tone: 'accent', label: 'Thinking…' }],
  ['tool_call', { Icon: makeIcon(Wrench), tone: 'neutral', label: 'Using a tool' }],
  ['tool_result', { Icon: makeIcon(Check), tone: 'neutral', label: 'Used a tool' }],
  ['step_skipped', { Icon: makeIcon(SkipForward), tone: 'caution', label: 'Step skipped' }],
  ['error', { Icon: makeIcon(CircleAlert), tone: 'danger', label: 'Something went wrong' }],
  ['run_end', { Icon: makeIcon(Flag), tone: 'success', label: 'Run ended' }],
])

/**
 * The record type demands a class for every tone, so a new tone won't compile without one.
 */
const TONE_TEXT_CLASSES: Readonly<Record<StepTone, string>> = {
  accent: 'text-accent',
  success: 'text-success',
  danger: 'text-destructive',
  caution: 'text-warning',
  neutral: 'text-secondary',
}

export const presentationFor = (type: string) => PRESENTATIONS.get(type) ?? FALLBACK

export const toneTextClass = (tone: StepTone) => TONE_TEXT_CLASSES[tone]
