import { createContext, useContext } from 'react'

export const SignOutContext = createContext<{ readonly request: () => void } | null>(null)

/** `request` opens the sign-out confirmation. Null outside the signed-in frame. */
export const useSignOut = () => useContext(SignOutContext)
