const VOICES_WAIT_MS = 1_000

/** How the systems mark the voices of their higher qualities. */
const BETTER = /premium|enhanced|natural|neural/i
/** The best first. */
const NATURAL = ['samantha', 'ava', 'allison', 'daniel', 'serena', 'karen', 'moira', 'tessa', 'zira', 'mark', 'david']
const ROBOTIC = ['fred', 'junior', 'kathy', 'ralph', 'eddy', 'flo', 'grandma', 'grandpa', 'reed', 'rocko', 'sandy']
/** The joke voices of macOS. */
// biome-ignore format: a plain list
const NEVER = [
  'albert', 'bad news', 'bahh', 'bells', 'boing', 'bubbles', 'cellos', 'good news', 'jester', 'organ', 'superstar',
  'trinoids', 'whisper', 'wobble', 'zarvox',
]
const PREFERRED_LANGUAGES = ['en-us', 'en-gb']

type Voice = Pick<SpeechSynthesisVoice, 'name' | 'lang'>

/** The service's voices. They load late, so an empty list is waited on for a moment. */
export function voicesOf(speech: SpeechSynthesis): Promise<SpeechSynthesisVoice[]> {
  const listed = speech.getVoices()
  if (listed.length > 0) return Promise.resolve(listed)
  return new Promise((resolve) => {
    const timer = setTimeout(finish, VOICES_WAIT_MS)
    speech.addEventListener('voiceschanged', finish)
    function finish() {
      clearTimeout(timer)
      speech.removeEventListener('voiceschanged', finish)
      resolve(speech.getVoices())
    }
  })
}

/** The best English voice: by tier, then by language, then by its place among the natural ones. */
export function pickVoice<Listed extends Voice>(voices: readonly Listed[]): Listed | null {
  const scored = voices.flatMap((voice) => {
    const level = tier(voice)
    return level === null ? [] : { voice, score: 10 * Math.floor(level) + languageRank(voice.lang) + (level % 1) }
  })
  return scored.sort((a, b) => a.score - b.score)[0]?.voice ?? null
}

/** Lower is better. Null: never used. */
function tier({ name, lang }: Voice): number | null {
  const key = baseName(name).toLowerCase()
  if (!/^en/i.test(lang) || NEVER.includes(key) || NEVER.includes(name.toLowerCase())) return null
  if (BETTER.test(name)) return 0
  if (NATURAL.includes(key)) return 1 + NATURAL.indexOf(key) / NATURAL.length
  return ROBOTIC.includes(key) ? 3 : 2
}

/** "Zira" of "Microsoft Zira - English (United States)", and "Ava" of "Ava (Premium)". */
function baseName(name: string): string {
  return name.replace(/^Microsoft | (?:Desktop|Online|[-(]).*/g, '')
}

function languageRank(lang: string): number {
  const rank = PREFERRED_LANGUAGES.indexOf(lang.toLowerCase().replace('_', '-'))
  return rank < 0 ? PREFERRED_LANGUAGES.length : rank
}
