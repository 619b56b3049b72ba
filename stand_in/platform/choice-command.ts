import type { Command } from './domain'
import type { PlatformState } from './state'

type ChoiceCommand<Choice> = {
  /** The command's name and its one argument: "answers <outcome>". */
  readonly usage: string
  /** The choices are listed after it. */
  readonly help: string
  readonly choices: readonly Choice[]
  /** Returns the message to print. */
  readonly choose: (choice: Choice, state: PlatformState) => string
}

/** A command that switches how some routes behave from now on. */
export function choiceCommand<Choice extends string>({ usage, help, choices, choose }: ChoiceCommand<Choice>): Command {
  return {
    usage,
    help: `${help}: ${choices.join(', ')}`,
    run([name], state) {
      const choice = choices.find((candidate) => candidate === name)
      return choice ? choose(choice, state) : null
    },
  }
}
