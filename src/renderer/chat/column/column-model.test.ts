/*
 * Checks the functions that decide where agents, open chats and threads stand in the column. The
 * tests feed small records to them and compare ids, titles or labels as ordered lists, so a change
 * of order fails as much as a wrong group does.
 */
import { expect, test } from 'vitest'
import { agentPlacedKey, clientsOf, parsePrefs } from '../preferences/chat-column-prefs'
import type { ChatTab } from '../store/create-chat-state'
import { chatAgent, threadRow } from '../test-records'
import { agentPlaces, columnGroups, moveTargets, placeIdOf, unlistedRows } from './column-model'

const ROSTER = [chatAgent('boss', true), chatAgent('survey'), chatAgent('tender')]

test('an agent’s newest one-on-one chat is its place, and group chats are rows', () => {
  // Order matters here: agentPlaces keeps the first thread it meets for a place, so "newest" wins
  // for survey, and "earlier" lands in neither result. "stranger" matches nobody in the roster and
  // gets a row.
  const threads = [
    threadRow('group', { agentId: 'survey', people: [{ userId: 'u', name: 'Ada' }] }),
    threadRow('newest', { agentName: 'survey' }),
    threadRow('earlier', { agentId: 'survey', agentName: 'survey' }),
    threadRow('stranger', { agentId: 'gone', agentName: 'Gone' }),
    threadRow('nameless'),
  ]
  const { own, rows } = agentPlaces(threads, ROSTER)
  expect([...own].map(([id, { title }]) => [id, title])).toEqual([
    ['survey', 'newest'],
    ['boss', 'nameless'],
  ])
  expect(rows.map(({ title }) => title)).toEqual(['group', 'stranger'])
  expect(agentPlaces(threads, []).own.get(placeIdOf(null))?.title).toBe('nameless')
})

test('an unlisted chat stands for its agent, unless that has a thread or the chat is of another workspace', () => {
  const tab = (agentId: string, elsewhere: string | null = null): ChatTab => ({
    ...{ agentId, elsewhere, withOthers: false, picture: null },
    ...{ key: agentId, threadId: null, agentName: null, title: null },
  })
  // Only the keys of the map count. The boss tab is of another workspace and survey has a thread
  // already, so both get rows, and tender is left to stand for its agent.
  const { standIns, openRows } = unlistedRows(
    [tab('boss', 'Tidewell'), tab('survey'), tab('tender')],
    ROSTER,
    new Map([['survey', {}]]),
  )
  expect([...standIns.keys()]).toEqual(['tender'])
  expect(openRows.map(({ key }) => key)).toEqual(['boss', 'survey'])
})

test('groups come in a fixed order, and what was moved to a group that is gone falls back', () => {
  const client = { id: '1', name: 'Hall', colour: null }
  const threads = [
    threadRow('moved'),
    threadRow('hall', { client }),
    threadRow('pinned', { client }),
    threadRow('lost'),
  ]
  // The pin "unlisted" matches no thread and adds nothing. No thread has client 2, so "lost" falls
  // back to Chats and tender to Agents. "Empty" holds nothing, so it is missing from the result.
  const prefs = parsePrefs({
    pins: ['unlisted', 'pinned'],
    sections: ['Empty', 'Later'],
    placed: {
      moved: 'Later',
      lost: 'client:2',
      [agentPlacedKey('survey')]: 'client:1',
      [agentPlacedKey('tender')]: 'client:2',
    },
  })
  const groups = columnGroups(
    { threads, agents: ROSTER.slice(1), openRows: [] },
    prefs,
    moveTargets(clientsOf(threads), prefs),
  )
  expect(
    groups.map((group) => [
      group.label,
      ...group.agents.map(({ id }) => id),
      ...group.threads.map(({ title }) => title),
    ]),
  ).toEqual([
    ['Pinned', 'pinned'],
    ['Chats', 'lost'],
    ['Hall', 'survey', 'hall'],
    ['Later', 'moved'],
    ['Agents', 'tender'],
  ])
})
