import { randomUUID } from 'node:crypto'
import type { Person } from './company/people'

/** The session's assurance level: a password alone, or a second factor too. */
export type Assurance = 'aal1' | 'aal2'

const LIFE_SECONDS = 3600

export type AccessTokens = ReturnType<typeof createAccessTokens>

/** Issued by sign-in, checked by the product API. */
export function createAccessTokens({ now }: { now: () => number }) {
  const holders = new Map<string, { person: Person; assurance: Assurance; expiresAt: number }>()
  return {
    lifeSeconds: LIFE_SECONDS,
    issue(person: Person, assurance: Assurance): string {
      const expiresAt = now() + LIFE_SECONDS * 1000
      const claims = { sub: person.id, aal: assurance, exp: Math.floor(expiresAt / 1000), jti: randomUUID() }
      const token = [{ alg: 'none', typ: 'JWT' }, claims, 'local'].map(base64url).join('.')
      holders.set(token, { person, assurance, expiresAt })
      return token
    },
    /** Who sent the request, by its authorization header. */
    verify(authorization: string | undefined) {
      const holder = holders.get(authorization?.replace(/^Bearer /, '') ?? '')
      return holder && holder.expiresAt > now() ? holder : null
    },
    /** Expires every token issued so far. */
    expireAll: () => holders.clear(),
  }
}

function base64url(value: unknown) {
  return Buffer.from(JSON.stringify(value)).toString('base64url')
}
