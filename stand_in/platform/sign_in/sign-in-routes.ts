/*
 * Answers sign-in requests with sessions, each made of an access token and a refresh token. A
 * password or a code from the consent page gives a session at `aal1`; a correct six-digit code on
 * the verify route gives a new one at `aal2`, and a refresh keeps the level written in its token.
 * The two maps in `signInRoutes` link one request to the next: from consent to code exchange, and
 * from one refresh to a repeat of it.
 */
import { createHash, randomUUID } from 'node:crypto'
import { z } from 'zod'
import type { Assurance } from '../access-tokens'
import { LOCAL_PASSWORD, PEOPLE, type Person } from '../company/people'
import type { Domain } from '../domain'
import { type Answer, empty, json, type PlatformRequest, type Route, withBody } from '../route'
import type { PlatformState } from '../state'
import { consentPage } from './consent-page'
import { isOneTimeCode, oneTimeCode } from './one-time-code'

/** How long a used refresh token stays valid although the one that followed it was used, too. */
const REUSE_WINDOW_MS = 10_000
const CHALLENGE_LIFE_SECONDS = 300

const passwordBody = z.object({ email: z.string(), password: z.string() })
const pkceBody = z.object({ auth_code: z.string(), code_verifier: z.string() })
const refreshBody = z.object({ refresh_token: z.string() })
const verifyBody = z.object({ code: z.string() })

export const signInDomain = {
  backendRoutes: signInRoutes,
  commands: [
    {
      usage: 'expire',
      help: 'expire all access tokens',
      run(_args, { tokens }) {
        tokens.expireAll()
        return 'All access tokens have expired.'
      },
    },
  ],
} satisfies Domain

/** The hosted backend's sign-in: by password, through Google's page, by a second factor, by a refresh. */
export function signInRoutes({ company, tokens, now }: Pick<PlatformState, 'company' | 'tokens' | 'now'>): Route[] {
  // Keyed by the used token. `usedAt` is the time of its first use and `next` the token handed out
  // then; repeats don't change either.
  const usedRefreshTokens = new Map<string, { readonly usedAt: number; readonly next: string }>()
  const challenges = new Map<string, string>() // By the code that the browser brings back.

  // Password, code and second factor take the default and start a new chain of refresh tokens. A
  // refresh passes its own, so that a repeat can get the same one again.
  function session(person: Person, assurance: Assurance, refreshToken = newRefreshToken(person, assurance)): Answer {
    return json({
      access_token: tokens.issue(person, assurance),
      refresh_token: refreshToken,
      expires_in: tokens.lifeSeconds,
      expires_at: Math.floor(now() / 1000) + tokens.lifeSeconds,
      token_type: 'bearer',
      user: userOf(person),
    })
  }

  const grants: Partial<Record<string, Route['answer']>> = {
    password: withBody(passwordBody, ({ body: { email, password } }) => {
      // Only the typed address is normalised, so addresses in the company's list must be lower
      // case to be found.
      const person = company.people.find((one) => one.email === email.trim().toLowerCase())
      if (!person || password !== LOCAL_PASSWORD) return refuseSignIn(400, 'invalid_credentials')
      printCode(person, now())
      return session(person, 'aal1')
    }),
    pkce: withBody(pkceBody, ({ body: { auth_code, code_verifier } }) => {
      const challenge = challenges.get(auth_code)
      // Deleted before the proof is checked, so a code works once, even if that attempt fails.
      challenges.delete(auth_code)
      // The S256 method of PKCE: the challenge sent to `authorize` must equal the base64url
      // SHA-256 of the verifier sent now. An unknown code has an undefined challenge, which equals
      // no proof.
      const proof = createHash('sha256').update(code_verifier).digest('base64url')
      // Must be the same person that the consent page names below.
      return proof === challenge ? session(PEOPLE.maren, 'aal1') : refuseSignIn(400, 'bad_code_verifier')
    }),
    refresh_token: withBody(refreshBody, ({ body: { refresh_token: token } }) => {
      // Reads the first two parts of what `newRefreshToken` joined with dots: person and level.
      const [personId, level] = token.split('.')
      const person = company.people.find(({ id }) => id === personId)
      if (!person) return refuseSignIn(400, 'refresh_token_not_found')
      const assurance = level === 'aal2' ? 'aal2' : 'aal1'
      // A repeat finds the first use again, so a client that lost the answer still gets the same
      // next token.
      const use = usedRefreshTokens.get(token) ?? { usedAt: now(), next: newRefreshToken(person, assurance) }
      // Both conditions must hold. With a first use at 0 s, a repeat at 60 s passes while `next`
      // is unused; once `next` has been used, it is refused, because 60 s exceeds the 10 s window.
      if (usedRefreshTokens.has(use.next) && now() - use.usedAt > REUSE_WINDOW_MS)
        return refuseSignIn(400, 'refresh_token_already_used')
      usedRefreshTokens.set(token, use)
      return session(person, assurance, use.next)
    }),
  }

  const signedIn =
    <Request extends PlatformRequest>(answer: (person: Person, request: Request) => Answer) =>
    (request: Request) => {
      const holder = tokens.verify(request.headers.authorization)
      return holder ? answer(holder.person, request) : refuseSignIn(403, 'bad_jwt')
    }

  return [
    {
      method: 'POST',
      path: '/auth/v1/token',
      // A missing or unknown `grant_type` finds no grant and ends in the 400.
      answer: (request) =>
        grants[request.query.get('grant_type') ?? '']?.(request) ?? refuseSignIn(400, 'validation_failed'),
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
        // Replaces the whole query of the return address; its path stays.
        back.search = String(new URLSearchParams(decision === 'allow' ? { code } : { error: 'access_denied' }))
        return empty(302, { location: back.href })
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
      answer: withBody(
        verifyBody,
        signedIn((person, { body }) => {
          if (isOneTimeCode(person, body.code, now())) return session(person, 'aal2')
          // A code changes every 30 seconds, so the one printed at the password step may have run
          // out by now.
          printCode(person, now())
          return refuseSignIn(422, 'mfa_verification_failed')
        }),
      ),
    },
    {
      method: 'POST',
      path: '/auth/v1/logout',
      answer: signedIn(() => empty(204)),
    },
  ]
}

/** Self-describing, so that people stay signed in across a restart of the platform. */
const newRefreshToken = ({ id }: Person, assurance: Assurance) => [id, assurance, randomUUID()].join('.')

/** Prints the code that an authenticator app would show. */
function printCode(person: Person, now: number) {
  if (person.secondFactor) console.info(`${person.name}'s sign-in code is ${oneTimeCode(person, now)}`)
}

function userOf({ id, email, name, secondFactor }: Person) {
  // Two factors for one person, with ids such as `phone-` and `backup-` followed by the person's
  // id.
  const apps = secondFactor ? ['phone', 'backup'] : []
  const factors = apps.map((app) => ({ id: `${app}-${id}`, factor_type: 'totp', status: 'verified' }))
  return { id, email, user_metadata: { full_name: name }, factors }
}

/** The client reads the code only in an answer that names this version. */
function refuseSignIn(status: number, code: string): Answer {
  // Takes the headers apart to add one while keeping those that `json` set.
  const { headers, ...answer } = json({ code, message: code }, status)
  return { ...answer, headers: { ...headers, 'x-supabase-api-version': '2024-01-01' } }
}
