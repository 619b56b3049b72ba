import type { Reporter, SerializedError } from 'vitest/node'

/** What a running test step tells the check. */
export type Progress = { readonly filesDone: number; readonly files: number; readonly failure?: string }

const LIBRARY_FRAMES = /\n +at .*(node_modules|node:internal|new Promise).*/g

/** A Vitest reporter that tells the process that started the run how far it is, and what has failed for good. */
export default function reportProgress(): Reporter {
  let files = 0
  let filesDone = 0
  const logs = new Map<string | undefined, string>()

  function tell(title = '', errors: readonly (SerializedError & { readonly diff?: string })[] = []) {
    const texts = errors.flatMap(({ message, stack, diff }) => [(stack || message).replace(LIBRARY_FRAMES, ''), diff])
    const failure = texts.length > 0 ? [title, ...texts].filter(Boolean).join('\n\n') : undefined
    process.send?.({ filesDone, files, failure } satisfies Progress)
  }

  return {
    onTestRunStart(specifications) {
      files = specifications.length
      tell()
    },
    onTestCaseResult(test) {
      const { state, errors } = test.result() // A test that passes on its second try keeps the errors of the first.
      const title = `${test.module.relativeModuleId} > ${test.fullName}`
      tell([title, logs.get(test.id)?.trim()].filter(Boolean).join('\n\n'), state === 'failed' ? errors : [])
    },
    onTestSuiteResult: (suite) => tell(`${suite.module.relativeModuleId} > ${suite.fullName}`, suite.errors()),
    onTestModuleEnd(module) {
      filesDone += 1
      tell(module.relativeModuleId, module.errors())
    },
    onTestRunEnd: (_, errors) => tell('An error outside the tests', errors),
    onUserConsoleLog({ taskId, content }) {
      logs.set(taskId, (logs.get(taskId) ?? '') + content)
    },
  }
}
