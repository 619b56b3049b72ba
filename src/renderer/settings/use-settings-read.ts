import { useRead } from '../shared/reads/use-read'

type SettingsRead<Answer> = { readonly status: 'done'; readonly result: Answer } | { readonly status: 'failed' }

/** Reads once for each visit to a page and each retry. `read` must be the same function on every render. */
export function useSettingsRead<Answer>({ read, name }: { read: () => Promise<Answer>; name: string }) {
  const { state, retry } = useRead<SettingsRead<Answer>>({
    key: read,
    read: async () => ({ status: 'done', result: await read() }),
    rejected: { status: 'failed' },
    logName: name,
  })
  return { view: state, retry }
}
