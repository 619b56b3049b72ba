import { useLayoutEffect, useRef } from 'react'

/** A ref to the value of the newest render, for functions that must keep their identity or that run after an await. */
export function useLatest<Value>(value: Value): { readonly current: Value } {
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  })
  return latest
}
