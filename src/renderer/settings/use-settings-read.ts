import { useEffect, useState } from 'react'

type SettingsRead<Answer> =
  { readonly status: 'loading' } | { readonly status: 'done'; readonly result: Answer } | { readonly status: 'failed' }

type Landed<Answer> = { readonly question: object; readonly view: SettingsRead<Answer> }

/** Reads once for each visit to a page and each retry. `read` must stay the same function between drawings. */
export function useSettingsRead<Answer>({ read, name }: { read: () => Promise<Answer>; name: string }) {
  const [question, setQuestion] = useState({})
  const [landed, setLanded] = useState<Landed<Answer> | null>(null)

  useEffect(() => {
    let current = true
    const land = (view: SettingsRead<Answer>) => current && setLanded({ question, view })
    read().then(
      (result) => land({ status: 'done', result }),
      (error) => {
        if (!current) return
        console.error(name, error)
        land({ status: 'failed' })
      },
    )
    return () => {
      current = false
    }
  }, [read, name, question])

  const view: SettingsRead<Answer> = landed?.question === question ? landed.view : { status: 'loading' }
  return { view, retry: () => setQuestion({}) }
}
