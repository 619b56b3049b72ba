import type { RunEvent } from './steps/run-event'

type Step = string | readonly [type: string, payload: object]

/** For the gallery and tests: steps numbered from 1, each given as its type, or its type and payload. */
export function sampleSteps(...steps: Step[]): RunEvent[] {
  return steps.map((step, index) => {
    const [type, payload] = typeof step === 'string' ? [step, {}] : step
    return { id: index + 1, type, payload: JSON.stringify(payload), ts: new Date().toISOString() }
  })
}

/** A tool's call and its result. */
export const toolSteps = (tool: string): Step[] => [
  ['tool_call', { tool }],
  ['tool_result', { tool }],
]
