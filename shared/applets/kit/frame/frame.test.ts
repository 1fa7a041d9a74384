import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { FrameEventHub } from '../../jobs/event-hub'
import { pretendHost } from '../testing/pretend-host'
import { detachedChannel } from './detached-channel'
import { FirstAnswerGate } from './first-answer-gate'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())
const settle = () => vi.advanceTimersByTimeAsync(0)

describe('the events of a frame', () => {
  test('a stream is followed once, however many listen, and until the last one leaves', async () => {
    const { error } = heardConsole()
    const { channel, asked, emit, received } = pretendHost()
    const hub = new FrameEventHub(channel)
    const heard: string[] = []
    const leaveFirst = hub.on('rows:orders', () => {
      leaveFirst()
      throw new Error('broken')
    })
    const leave = hub.on('rows:orders', (event: string) => heard.push(event))
    await settle()
    emit('rows:orders', 'one')
    emit('rows:customers', 'two')
    expect([heard, error.length, asked]).toEqual([['one'], 1, ['on rows:orders']])
    leave()
    expect([asked, received.size]).toEqual([['on rows:orders', 'off rows:orders'], 0])
  })

  test('a stream that is left before it is followed is given back', async () => {
    const { channel, asked } = pretendHost()
    new FrameEventHub(channel).on('nav', () => {})()
    await settle()
    expect(asked).toEqual(['on nav', 'off nav'])
  })

  test('what a stream tells before its subscription is answered is heard', async () => {
    const { channel, received } = pretendHost()
    const on = async () => {
      received.tell({ subscriptionId: 'early', payload: 'first' })
      return { subscriptionId: 'early' }
    }
    const heard = vi.fn()
    const { ready } = new FrameEventHub({ ...channel, events: { ...channel.events, on } }).subscribe('run:1', heard)
    await ready
    expect(heard.mock.calls).toEqual([['first']])
  })

  test('a stream that cannot be followed is reported, and nobody waits for it', async () => {
    const { reports } = pretendHost()
    const channel = { ...detachedChannel, reportError: (report: (typeof reports)[0]) => void reports.push(report) }
    await new FrameEventHub(channel).subscribe('nav', () => {}).ready
    expect(reports).toMatchObject([{ code: 'no_frame', where: 'events.on(nav)' }])
  })
})

describe('the gate of the first answers', () => {
  test('opens for good once nothing is awaited, not between two reads', async () => {
    const gate = new FirstAnswerGate()
    expect(gate.closed()).toBe(false)
    const release = gate.hold()
    release()
    const releaseNext = gate.hold()
    await settle()
    expect(gate.closed()).toBe(true)
    releaseNext()
    await settle()
    gate.hold()
    expect(gate.closed()).toBe(false)
  })

  test('opens after 5 seconds, whatever is awaited', async () => {
    const gate = new FirstAnswerGate()
    const heard = vi.fn()
    gate.subscribe(heard)
    gate.hold()
    await vi.advanceTimersByTimeAsync(4999)
    expect([gate.closed(), heard.mock.calls.length]).toEqual([true, 1])
    await vi.advanceTimersByTimeAsync(1)
    expect([gate.closed(), heard.mock.calls.length]).toEqual([false, 2])
  })
})
