/*
 * Reads people, photos and channels through `vemra.chat` and gives them to components as hooks.
 * People and photos are asked for by the component that uses them. Channels live in stores outside
 * React, so components on the same store share one answer and one request. `useSlackChannels`
 * picks the store, subscribes to it and has it read again when its answer is stale.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import type { SlackChannelsAnswer, SlackPeopleAnswer } from '../../../bridge/chat/slack-choices'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { LOADING, type Loading, useRead } from '../../shared/reads/use-read'
import { useChatCards } from '../cards/chat-cards'

/** Slack is connected on the web, which nothing tells the app. */
const CHANNELS_STALE_MS = 30_000
const FAILED = { status: 'failed' } as const

export type PeopleRead = SlackPeopleAnswer | Loading | typeof FAILED
export type ChannelRead = SlackChannelsAnswer | Loading | typeof FAILED

/** Read anew for each dialog. */
export function useSlackPeople() {
  const { threadId } = useChatCards()
  return useRead<PeopleRead>({
    key: `people ${threadId}`,
    read: () => vemra.chat.slackPeople(threadId),
    rejected: FAILED,
    logName: 'chat.slack_people_failed',
  })
}

/**
 * Null stands for no photo, one still loading and one that failed, so the caller needs a fallback
 * for a single case.
 */
export function useSlackPhoto(personId: string, hasPhoto: boolean): string | null {
  const [loaded, setLoaded] = useState<{ readonly personId: string; readonly photo: string | null } | null>(null)
  useEffect(() => {
    if (!hasPhoto) return
    let isShown = true
    vemra.chat.slackPhoto(personId).then(
      (photo) => isShown && setLoaded({ personId, photo }),
      (error) => console.warn('chat.slack_photo_failed', error),
    )
    // Runs when the row goes or shows somebody else, so that a late photo is dropped.
    return () => {
      isShown = false
    }
  }, [personId, hasPhoto])
  // Right after `personId` changes, the state still holds the previous person's photo. The
  // comparison gives null then, not the wrong face.
  return loaded?.personId === personId ? loaded.photo : null
}

/** One read for all answers and dialogs. It belongs to the person and the workspace, and goes when either changes. */
export function useSlackChannels() {
  const { threadId, elsewhere } = useChatCards()
  const { store: chosen, workspace } = useKeptStore(createChosenChannels)
  const { store: others } = useKeptStore(createChannelsElsewhere)
  // Only a chat elsewhere that already has a thread reads by that thread. Otherwise the chosen
  // workspace's store serves.
  const store = elsewhere !== null && threadId ? others?.of(threadId) : chosen
  const { get, subscribe, readSlackChannels, readIfStale } = store ?? NO_CHANNELS
  const read = useSyncExternalStore(subscribe, () => get().read)
  useEffect(() => {
    if (workspace !== null) readIfStale()
  }, [workspace, readIfStale])
  return { read, readSlackChannels, readIfStale }
}

/** Outside the signed-in window, where nothing is read. */
const NO_CHANNELS = createSlackChannels()

const createChosenChannels = () => createSlackChannels()

/** For open chats of other workspaces: each reads its own workspace's Slack. */
function createChannelsElsewhere() {
  // A thread gets the same store each time. A new one per render would lose its answer and
  // subscribe anew.
  const byThread = new Map<string, ReturnType<typeof createSlackChannels>>()
  return {
    of(threadId: string) {
      const known = byThread.get(threadId) ?? createSlackChannels(threadId)
      byThread.set(threadId, known)
      return known
    },
    keepOnly: () => byThread.clear(),
  }
}

export function createSlackChannels(threadId: string | null = null) {
  const { get, change, subscribe } = createSnapshot<{ readonly read: ChannelRead }>({ read: LOADING })
  let workspace: string | null = null
  let inFlight: Promise<ChannelRead> | null = null
  // Makes the first `readIfStale` read, whatever the clock says.
  let startedAt = Number.NEGATIVE_INFINITY

  /** A list that is there stays on screen meanwhile. */
  async function readSlackChannels() {
    // A second caller returns at once and doesn't wait for the running read.
    if (inFlight) return
    // Set at the start, so a failed read also holds `readIfStale` back for 30 seconds. A direct
    // call ignores the age.
    startedAt = Date.now()
    const last = get().read
    if (last.status !== 'ok' && last.status !== 'unsupported') change({ read: LOADING })
    const reading = vemra.chat.slackChannels(threadId).catch((error) => {
      console.error('chat.slack_channels_failed', error)
      return FAILED
    })
    inFlight = reading
    const read = await reading
    if (inFlight !== reading) return // It was asked in another workspace.
    inFlight = null
    change({ read })
  }

  return {
    get,
    subscribe,
    readSlackChannels,
    readIfStale() {
      if (Date.now() - startedAt > CHANNELS_STALE_MS) void readSlackChannels()
    },
    keepOnly(next: string) {
      if (next === workspace) return
      const isFirst = workspace === null
      workspace = next
      // The first workspace only gets noted, and what was read before stays.
      if (isFirst) return
      // Lets a new read start at once, and makes the old one fail the comparison after its
      // `await`, so its answer is dropped.
      inFlight = null
      startedAt = Number.NEGATIVE_INFINITY
      change({ read: LOADING })
    },
  }
}
