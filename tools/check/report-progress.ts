import type { Reporter } from 'vitest/node'

/** What a running test step tells the check. */
export type Progress = { readonly filesDone: number; readonly files: number; readonly failure?: string }

/** A Vitest reporter that tells the process that started the run how far it is, and what has failed for good. */
export default function reportProgress(): Reporter {
  let files = 0
  let filesDone = 0

  function tell(title = '', errors: readonly { readonly message: string }[] = []) {
    const failure = errors.length > 0 ? [title, ...errors.map(({ message }) => message)].join('\n\n') : undefined
    process.send?.({ filesDone, files, failure } satisfies Progress)
  }

  return {
    onTestRunStart(specifications) {
      files = specifications.length
      tell()
    },
    onTestCaseResult(test) {
      const { state, errors } = test.result() // A test that passes on its second try keeps the errors of the first.
      if (state === 'failed') tell(`${test.module.relativeModuleId} > ${test.fullName}`, errors)
    },
    onTestModuleEnd(module) {
      filesDone += 1
      tell(module.relativeModuleId, module.errors())
    },
  }
}
