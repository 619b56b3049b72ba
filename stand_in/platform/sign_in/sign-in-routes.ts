import { createHash, randomUUID } from 'node:crypto'
import { z } from 'zod'
import type { Assurance } from '../access-tokens'
import { LOCAL_PASSWORD, PEOPLE, type Person } from '../company/people'
import { type Answer, json, type PlatformRequest, type Route } from '../route'
import type { World } from '../routes'
import { consentPage } from './consent-page'
import { isOneTimeCode, oneTimeCode } from './one-time-code'

/** A refresh token counts a little longer than its first use: its answer may have been lost on the way. */
const USED_TOKEN_COUNTS_MS = 10_000
const CHALLENGE_LIFE_SECONDS = 300

const Credentials = z.object({ email: z.string(), password: z.string() })
const Exchange = z.object({ auth_code: z.string(), code_verifier: z.string() })
const Refresh = z.object({ refresh_token: z.string() })
const Verification = z.object({ code: z.string() })

/** The hosted backend's sign-in: by password, through Google's page, by a second factor, by a refresh. */
export function signInRoutes({ company, tokens, now }: Pick<World, 'company' | 'tokens' | 'now'>): Route[] {
  const refreshTokensUsedAt = new Map<string, number>()
  const challenges = new Map<string, string>() // By the code that the browser brings back.

  function session(person: Person, assurance: Assurance): Answer {
    return json({
      access_token: tokens.handOut(person, assurance),
      // It tells by itself whose it is: people stay signed in when the platform starts anew.
      refresh_token: [person.id, assurance, randomUUID()].join('.'),
      expires_in: tokens.lifeSeconds,
      token_type: 'bearer',
      user: userOf(person),
    })
  }

  const grants: Partial<Record<string, (body: unknown) => Answer>> = {
    password(body) {
      const { email, password } = Credentials.parse(body)
      const person = company.people.find((one) => one.email === email.trim().toLowerCase())
      if (!person || password !== LOCAL_PASSWORD) return refuseSignIn(400, 'invalid_credentials')
      tellCode(person, now())
      return session(person, 'aal1')
    },
    pkce(body) {
      const { auth_code, code_verifier } = Exchange.parse(body)
      const challenge = challenges.get(auth_code)
      challenges.delete(auth_code)
      const proof = createHash('sha256').update(code_verifier).digest('base64url')
      return proof === challenge ? session(PEOPLE.maren, 'aal1') : refuseSignIn(400, 'bad_code_verifier')
    },
    refresh_token(body) {
      const token = Refresh.parse(body).refresh_token
      const [personId, assurance] = token.split('.')
      const person = company.people.find(({ id }) => id === personId)
      const usedAt = refreshTokensUsedAt.get(token) ?? now()
      if (!person || now() - usedAt > USED_TOKEN_COUNTS_MS) return refuseSignIn(400, 'refresh_token_not_found')
      refreshTokensUsedAt.set(token, usedAt)
      return session(person, assurance === 'aal2' ? 'aal2' : 'aal1')
    },
  }

  const signedIn =
    (answer: (person: Person, asked: PlatformRequest) => Answer): Route['answer'] =>
    (asked) => {
      const holder = tokens.holderOf(asked.headers.authorization)
      return holder ? answer(holder.person, asked) : refuseSignIn(403, 'bad_jwt')
    }

  return [
    {
      method: 'POST',
      path: '/auth/v1/token',
      answer: ({ query, body }) =>
        grants[query.get('grant_type') ?? '']?.(body) ?? refuseSignIn(400, 'validation_failed'),
    },
    {
      method: 'GET',
      path: '/auth/v1/authorize',
      answer({ query }) {
        const decision = query.get('decision')
        if (!decision) return consentPage(PEOPLE.maren, query)
        const back = new URL(query.get('redirect_to') ?? '')
        const code = randomUUID()
        if (decision === 'allow') challenges.set(code, query.get('code_challenge') ?? '')
        back.search = String(new URLSearchParams(decision === 'allow' ? { code } : { error: 'access_denied' }))
        return { status: 302, headers: { location: back.href }, body: null }
      },
    },
    { method: 'GET', path: '/auth/v1/user', answer: signedIn((person) => json(userOf(person))) },
    {
      method: 'POST',
      path: '/auth/v1/factors/:factorId/challenge',
      answer: signedIn(() =>
        json({ id: randomUUID(), type: 'totp', expires_at: Math.floor(now() / 1000) + CHALLENGE_LIFE_SECONDS }),
      ),
    },
    {
      method: 'POST',
      path: '/auth/v1/factors/:factorId/verify',
      answer: signedIn((person, { body }) => {
        if (isOneTimeCode(person, Verification.parse(body).code, now())) return session(person, 'aal2')
        tellCode(person, now())
        return refuseSignIn(422, 'mfa_verification_failed')
      }),
    },
    {
      method: 'POST',
      path: '/auth/v1/logout',
      answer: signedIn(() => ({ status: 204, headers: {}, body: null })),
    },
  ]
}

/** Nobody here has an authenticator app at hand. */
function tellCode(person: Person, now: number) {
  if (person.secondFactor) console.info(`${person.name}'s sign-in code is ${oneTimeCode(person, now)}`)
}

function userOf({ id, email, name, secondFactor }: Person) {
  const factors = secondFactor ? [{ id: `factor-${id}`, factor_type: 'totp', status: 'verified' }] : []
  return { id, email, user_metadata: { full_name: name }, factors }
}

/** The client reads the code only in an answer that names this version. */
function refuseSignIn(status: number, code: string): Answer {
  const { headers, ...answer } = json({ code, message: code }, status)
  return { ...answer, headers: { ...headers, 'x-supabase-api-version': '2024-01-01' } }
}
