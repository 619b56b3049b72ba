/*
 * Runs each name through the rules for people and for call participants, which differ only in how
 * they treat annotations, and then checks the single initial of a workspace. The names cover
 * several scripts, decomposed letters, and words without letters.
 */
import { expect, test } from 'vitest'
import { nameInitials, participantInitials, workspaceInitial } from './name-initials'

// `inCall` is given only where the two rules differ. "Madonna (Acme Corp)" has one word outside
// the parentheses, so for a person the words inside count too, which gives MC.
test.each([
  { name: 'ann lee', person: 'AL' },
  { name: 'Mary Ann Lee', person: 'ML' },
  { name: 'Madonna', person: 'M' },
  { name: 'Jean-Luc Picard', person: 'JP' },
  { name: 'élodie durand', person: 'ÉD' },
  { name: 'ß', person: 'S' },
  { name: '🚀 Rocket 🚀 Team 7', person: 'RT' },
  { name: 'דנה לוי', person: 'דל' },
  { name: 'محمد علي', person: 'مع' },
  { name: '𐐨𐐩 𐐪', person: '𐐀𐐂' },
  { name: '이서연'.normalize('NFD'), person: '이' },
  { name: '', person: '·' },
  { name: '  ', person: '·' },
  { name: '+49 151 2345', person: '·' },
  { name: 'Ann Lee (Acme)', person: 'AL' },
  { name: 'Ann (Acme', person: 'A' },
  { name: 'Ann[Guest][Muted]', person: 'A' },
  { name: 'Madonna (Acme Corp)', person: 'MC', inCall: 'M' },
  { name: '[Bot] Ann Lee', person: 'BL', inCall: 'AL' },
])('$name is $person', ({ name, person, inCall = person }) => {
  expect(nameInitials(name)).toBe(person)
  expect(participantInitials(name)).toBe(inCall)
})

test.each([
  { name: 'harbour team', initial: 'H' },
  { name: '42 Labs', initial: 'L' },
  { name: '42', initial: '·' },
])('the workspace $name is $initial', ({ name, initial }) => {
  // "42" has no letters and is dropped as a word, so "42 Labs" starts with L.
  expect(workspaceInitial(name)).toBe(initial)
})
