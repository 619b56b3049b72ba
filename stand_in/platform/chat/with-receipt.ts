import type { AgentScript } from '../agents/agent-run'

type Receipt = {
  readonly fileNames: readonly string[]
  /** The label of the thread's model, unless that is the default. */
  readonly model: string | undefined
  /** The name of the agent that the message was handed to. */
  readonly handedTo: string | undefined
}

/** Opens the answer's first text with what came with the message, so that one can see that it arrived. */
export function withReceipt(script: AgentScript, { fileNames, model, handedTo }: Receipt): AgentScript {
  const receipt = [
    handedTo && `${handedTo} here, taking over.`,
    model && `Answering with ${model}.`,
    fileNames.length > 0 && `I have read ${new Intl.ListFormat('en-GB').format(fileNames)}.`,
  ].filter(Boolean)
  if (receipt.length === 0) return script
  const firstText = script.steps.find((step) => 'text' in step)
  const steps = script.steps.map((step) =>
    step === firstText ? { text: `${receipt.join(' ')}\n\n${firstText.text}` } : step,
  )
  return { ...script, steps }
}
