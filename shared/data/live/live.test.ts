import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { declareRealtimeChannel, pageChannels, type RealtimeChannelSpec, RealtimeNamespaceTakenError } from '.'
import { sharingTopics } from './shared-topics'
import type { TopicListener } from './socket'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
})

describe('the registry', () => {
  const declare = (namespace: string, fields: Partial<RealtimeChannelSpec> = {}) =>
    declareRealtimeChannel({ namespace, description: 'Who edits.', parts: ['org', 'note'], ...fields })

  test.each([
    ['note-editors', {}, 'ov:note-editors:a:b%3Ac'],
    ['foreign', { foreignTopic: 'custom:table' }, 'custom:table:a:b%3Ac'],
    ['v2-news', { parts: [] }, 'ov:v2-news'],
  ])('forms the topic of %s', (namespace, fields, topic) => {
    expect(declare(namespace, fields).topic({ note: 'b:c', org: 'a' })).toBe(topic)
  })

  test.each<Record<string, string> | undefined>([undefined, {}, { valueOf: '' } as Record<string, string>])(
    'forms none from %j',
    (values) => {
      expect(() => declare('parted', { parts: ['valueOf'] }).topic(values)).toThrow(
        'Realtime channel "parted" requires part "valueOf".',
      )
    },
  )

  test.each([
    ['Notes', /^Invalid realtime channel namespace "Notes"/],
    ['my_notes', /^Invalid/],
    ['notes-', /^Invalid/],
    ['notes', /"notes" needs a description/],
  ])('refuses %s without a description', (namespace, words) => {
    expect(() => declare(namespace, { description: ' ' })).toThrow(words)
  })

  test('keeps a namespace for its first declaration; only in development may its words change', () => {
    const heard = heardConsole()
    declare('taken')
    declare('taken')
    expect(() => declare('taken', { parts: ['note', 'org'] })).toThrow(RealtimeNamespaceTakenError)
    declare('taken', { description: 'New.' })
    vi.stubEnv('DEV', false)
    declare('taken', { description: 'New.' })
    expect(() => declare('taken')).toThrow(RealtimeNamespaceTakenError)
    expect(heard.warn).toEqual([expect.stringContaining('("Who edits." -> "New.")')])
  })
})

test('readers of a topic share one join, hear their own event, and are backfilled after a gap', () => {
  heardConsole()
  const told: string[] = []
  let socket: TopicListener | undefined
  const channels = sharingTopics((_topic, listener) => {
    socket = listener
    told.push('join')
    return () => told.push('leave')
  })
  const open = (event: string) =>
    channels.open({
      topic: 't',
      event,
      notice(payload) {
        told.push(`${event} ${payload}`)
        throw new Error('broken')
      },
      backfill: () => told.push(`${event} backfill`),
      status: (status) => told.push(`${event} ${status}`),
    })
  const first = open('a')
  socket?.status('connected')
  const second = open('b')
  socket?.message('b', 1)
  first.close()
  first.close()
  for (const status of ['disconnected', 'disconnected', 'connected'] as const) socket?.status(status)
  second.close()
  expect(told.join(', ')).toBe('join, a connected, b connected, b 1, b disconnected, b connected, b backfill, leave')
})

test('a page that is not connected says that it is not live', () => {
  const heard = heardConsole()
  pageChannels.open({ topic: 't', event: 'e', notice() {}, backfill() {} }).close()
  expect(heard.warn).toEqual(['[realtime] this page is not connected, so t is not live.'])
})
