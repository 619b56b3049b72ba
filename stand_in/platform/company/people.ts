/*
 * Defines the people with local accounts, from whom the company's memberships and portraits are
 * drawn. Each entry gives a name and a few facts, and `person` derives the id and the e-mail
 * address from the name. The keys of PEOPLE are how other code refers to somebody, and its objects
 * are shared rather than made anew.
 */
import type { Portrait } from '../storage/draw-portrait'
import { stableId } from './stable-id'

export type Person = {
  readonly id: string
  readonly name: string
  readonly email: string
  readonly job: string
  /**
   * An IANA zone name, the form that Intl accepts.
   */
  readonly timeZone: string
  readonly secondFactor: boolean
  /**
   * Null for somebody without a photo; the portrait route then answers 404.
   */
  readonly portrait: Portrait | null
}

/** The password of every local account. */
export const LOCAL_PASSWORD = 'quiet-room'

export const PEOPLE = {
  maren: person('Maren Solberg', {
    job: 'Founder, concert halls',
    timeZone: 'Europe/Oslo',
    portrait: face('#dfe7ec', '#f0c9a8', '#c98d4b', '#2f4858', 'long'),
  }),
  noor: person('Noor Haddad', {
    job: 'Head of projects',
    timeZone: 'Europe/Berlin',
    portrait: face('#f1e4d6', '#c68f63', '#2b1d18', '#8a3b3b', 'bun'),
    secondFactor: true,
  }),
  idris: person('Idris Okonjo', {
    job: 'Senior acoustician',
    timeZone: 'Europe/London',
    portrait: face('#d9e6df', '#7a4a2e', '#17110e', '#d8a13c', 'short'),
  }),
  lucia: person('Lucía Ferrer', {
    job: 'Room modelling',
    timeZone: 'Europe/Madrid',
    portrait: face('#efe0e6', '#e2b08a', '#4a2c20', '#3f6f6a', 'long'),
  }),
  tomasz: person('Tomasz Wierzba', {
    job: 'Site measurements',
    timeZone: 'Europe/Warsaw',
    portrait: face('#e3e4ee', '#f2cfb4', '#8c6a43', '#4b5b85', 'short'),
  }),
  aiko: person('Aiko Hayashi', {
    job: 'Listening tests',
    timeZone: 'Asia/Tokyo',
    portrait: face('#e6ece0', '#efc7a2', '#1c1a1d', '#b5654a', 'bob'),
  }),
  priya: person('Priya Raman', {
    job: 'Client partner',
    timeZone: 'Asia/Kolkata',
    portrait: face('#f3e6cf', '#a86f47', '#1d1412', '#5a3d7a', 'long'),
  }),
  samuel: person('Samuel Achterberg', { job: 'Noise control', timeZone: 'Europe/Amsterdam' }),
  elena: person('Elena Marchetti', {
    job: 'Work with architects',
    timeZone: 'Europe/Rome',
    portrait: face('#dde8ee', '#e9bb96', '#6b2f1f', '#2e5e4e', 'bob'),
  }),
  daniel: person('Daniel Whitcombe', {
    job: 'Finance and contracts',
    timeZone: 'Europe/London',
    portrait: face('#e9e5df', '#f3d3bb', '#a9a29a', '#34404d', 'short'),
  }),
  yusuf: person('Yusuf Demir', {
    job: 'Instruments and calibration',
    timeZone: 'Europe/Istanbul',
    portrait: face('#e8e0d4', '#d09c72', '#241a16', '#6d7f4a', 'short'),
  }),
  chloe: person('Chloé Bertrand', { job: 'Trainee', timeZone: 'Europe/Paris' }),
  /** Has an account since this morning, and no workspace yet. */
  mateus: person('Mateus Carvalho', { job: 'Starts today', timeZone: 'Europe/Lisbon' }),
}

/**
 * The job and the time zone are required; the other two have defaults in `person`.
 */
type About = Pick<Person, 'job' | 'timeZone'> & Partial<Pick<Person, 'portrait' | 'secondFactor'>>

function person(name: string, { portrait = null, secondFactor = false, ...about }: About): Person {
  // NFD splits an accented letter into its base and a mark, and the marks are then removed:
  // 'Lucía' becomes 'lucia'. The displayed name keeps its accents.
  const plainName = name.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
  // Only the first name counts here, so two people who share one would also share an address.
  const email = `${plainName.split(' ')[0]}@example.com`
  // The id depends on the whole plain name, so correcting an accent or a capital leaves it
  // unchanged.
  return { id: stableId('person', plainName), name, email, portrait, secondFactor, ...about }
}

/**
 * The four colours are plain strings, so the compiler won't notice two of them in the wrong order.
 */
function face(backdrop: string, skin: string, hair: string, clothes: string, cut: Portrait['cut']): Portrait {
  return { backdrop, skin, hair, clothes, cut }
}
