/*
 * Pins what the link parser accepts, how it normalises the key and which reason it gives for a
 * refusal. Each row pairs a typed text with one expected string, which is the key on success and
 * the reason otherwise.
 */
import { expect, test } from 'vitest'
import { parseMeetingLink } from './parse-meeting-link'

// The `zoom.us.example.com` and `notzoom.us` rows guard the match on the host's end, and the
// `maren@` row guards the ban on credentials.
test.each([
  [' MEET.google.com/ABC-defg-hij/x?authuser=1 ', 'meet.google.com/abc-defg-hij'],
  ['https://us02web.zoom.us/j/8123456789?pwd=secret#go', 'us02web.zoom.us/j/8123456789'],
  ['zoom.us/my/maren.solberg', 'zoom.us/my/maren.solberg'],
  ['http://zoom.us/wc/join/123', 'zoom.us/wc/join/123'],
  ['zoom.us/wc/123/join', 'zoom.us/wc/123/join'],
  ['https://teams.live.com/meet/9312?p=secret', 'teams.live.com/meet/9312'],
  ['teams.microsoft.com/l/meetup-join/19%3ameeting/0', 'teams.microsoft.com/l/meetup-join/19%3ameeting/0'],
  ['zoom.us/wc/123', 'missing_meeting_code'],
  ['zoom.us/j/letters', 'missing_meeting_code'],
  ['meet.google.com', 'missing_meeting_code'],
  ['https://zoom.us.example.com/j/123', 'unsupported_platform'],
  ['https://notzoom.us/j/123', 'unsupported_platform'],
  ['https://maren@zoom.us/j/123', 'unsupported_platform'],
  ['ftp://zoom.us/j/123', 'unsupported_platform'],
  ['zoom.us/j/123 456', 'unsupported_platform'],
  ['  ', 'unsupported_platform'],
])('"%s" gives %s', (text, expected) => {
  const link = parseMeetingLink(text)
  expect(link.ok ? link.key : link.reason).toBe(expected)
})
