import { createContext, useContext } from 'react'

/** What became of a button's press. A press that was accepted is final. */
export type Submission =
  { readonly status: 'idle' | 'submitting' | 'submitted' } | { readonly status: 'failed'; readonly message: string }

export const IDLE: Submission = { status: 'idle' }

export type A2uiForm = {
  readonly values: Readonly<Record<string, string>>
  /** Missing whenever there is a reason not to type. */
  readonly setValue?: (key: string, value: string) => void
  readonly fieldDisabledReason: string | null
  /** Missing whenever there is a reason not to press any button. */
  readonly submit?: (buttonId: string, actionId: string) => void
  readonly buttonDisabledReason: string | null
  /** Holds after a button's own state. */
  readonly buttonFallbackReason: string | null
  readonly submitStateFor: (buttonId: string) => Submission
}

const NO_FORM: A2uiForm = {
  values: {},
  fieldDisabledReason: null,
  buttonDisabledReason: null,
  buttonFallbackReason: null,
  submitStateFor: () => IDLE,
}

const FormContext = createContext<A2uiForm>(NO_FORM)

export const A2uiFormContext = FormContext.Provider

export function useA2uiForm(): A2uiForm {
  return useContext(FormContext)
}
