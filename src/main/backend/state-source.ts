/** Another service's pushed state, for a domain that only follows it. */
export type StateSource<State> = {
  readonly getState: () => State
  readonly onStateChanged: (listener: (state: State) => void) => () => void
}
