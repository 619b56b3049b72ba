import { posix } from 'node:path'

/** The repository's files by path, with "/" on every system. */
export type Project = { readonly files: readonly string[]; readonly read: (file: string) => string }
export type Selection = { readonly unitTests: readonly string[]; readonly journeys: readonly string[] }

export const WALLS_TEST = 'src/walls.test.ts'
const JOURNEYS = 'tests/journeys/'
const SMOKE_JOURNEY = `${JOURNEYS}smoke.test.ts`
/** Nearly every test imports the bridge's contract somehow, so without bounds a landing would run them all. */
const MAX_UNIT_TESTS = 16
const MAX_JOURNEYS = 1

const isTest = (file: string) => /\.test\.tsx?$/.test(file)
const isJourney = (file: string) => file.startsWith(JOURNEYS) && isTest(file)
const isUnitTest = (file: string) => !file.startsWith(JOURNEYS) && isTest(file)

/** The tests whose path contains one of the filters. A domain's name also stands for its other folders. */
export function selectByFilter(project: Project, filters: readonly string[]): Selection {
  const parts = filters.flatMap((filter) => [filter, ...otherFoldersOf(project, filter).map((name) => `/${name}/`)])
  const matching = project.files.filter((file) => parts.some((part) => file.includes(part)))
  return { unitTests: matching.filter(isUnitTest), journeys: matching.filter(isJourney) }
}

/** Every changed test, and up to a bound the tests that are closest to the other changes. */
export function selectByChanges(project: Project, changed: readonly string[]): Selection {
  const distances = importDistances(project, changed)
  const words = new Set(changed.flatMap(wordsOf))
  const filesWith = new Map<string, number>()
  for (const word of project.files.flatMap(wordsOf)) filesWith.set(word, (filesWith.get(word) ?? 0) + 1)
  /** The fewer files have a word in their path, the more it says: "cockpits" more than "board". */
  function likeness(file: string): number {
    const shared = wordsOf(file).filter((word) => words.has(word))
    return shared.reduce((sum, word) => sum + 1 / (filesWith.get(word) ?? 1), 0)
  }
  const distance = (file: string) => distances.get(file) ?? Number.MAX_SAFE_INTEGER

  const unitTests = [...distances.keys()]
    .filter(isUnitTest)
    .sort((a, b) => distance(a) - distance(b) || likeness(b) - likeness(a))

  const touched = new Set(changed.flatMap((file) => domainsOf(project, file)))
  const journeys = project.files
    .filter((file) => isJourney(file) && (changed.includes(file) || touched.has(domainOfJourney(file))))
    .sort((a, b) => likeness(b) - likeness(a) || project.read(b).length - project.read(a).length)

  function bounded(ranked: readonly string[], max: number, always: string) {
    const changedTests = ranked.filter((file) => changed.includes(file))
    const others = ranked.filter((file) => !changed.includes(file)).slice(0, Math.max(0, max - changedTests.length))
    return [...new Set([always, ...changedTests, ...others])]
  }
  return {
    unitTests: bounded(unitTests, MAX_UNIT_TESTS, WALLS_TEST),
    journeys: bounded(journeys, MAX_JOURNEYS, SMOKE_JOURNEY),
  }
}

/** By the first folder that names a domain. The layer counts last, since `web_parts` holds parts of many domains. */
function domainsOf(project: Project, file: string): readonly string[] {
  const domains = [...new Set(project.files.filter(isJourney).map(domainOfJourney))]
  const [, layer = '', ...folders] = posix.dirname(file).split('/')
  const named = [...folders, layer].map((folder) =>
    domains.filter((domain) => [domain, ...otherFoldersOf(project, domain)].includes(folder)),
  )
  return named.find((names) => names.length > 0) ?? []
}

function domainOfJourney(file: string): string {
  return file.slice(JOURNEYS.length).replace(/(\/.*|\.test\.ts)$/, '')
}

/** A domain whose source folders have other names than its journeys' folder lists them there, in `folders.txt`. */
function otherFoldersOf({ files, read }: Project, domain: string): string[] {
  const list = `${JOURNEYS}${domain}/folders.txt`
  return files.includes(list) ? read(list).split(/\s+/).filter(Boolean) : []
}

function wordsOf(file: string): string[] {
  return [...new Set(file.replace(/\.[^/]*$/, '').split(/[/_-]/))]
}

/** For each file that depends on a changed one, through how many imports it does so. A changed file has 0. */
function importDistances({ files, read }: Project, changed: readonly string[]): Map<string, number> {
  const existing = new Set(files)
  const importers = new Map<string, string[]>()
  for (const file of files.filter((path) => /\.tsx?$/.test(path))) {
    for (const [, path = ''] of read(file).matchAll(/(?:from |import\(?\s*)'(\.[^'?]*)/g)) {
      const stem = posix.join(posix.dirname(file), path)
      const imported = [stem, `${stem}.ts`, `${stem}.tsx`].find((candidate) => existing.has(candidate))
      if (imported) importers.set(imported, [...(importers.get(imported) ?? []), file])
    }
  }

  const distances = new Map(changed.filter((file) => existing.has(file)).map((file) => [file, 0]))
  // A map's iterator also visits what is added on the way, which makes this a breadth-first search.
  for (const [file, distance] of distances) {
    for (const importer of importers.get(file) ?? []) {
      if (!distances.has(importer)) distances.set(importer, distance + 1)
    }
  }
  return distances
}
