import { createQueryCache } from '@quendal/data/query'
import { globalSlot } from '@quendal/kit/global-slot'
import { sharedContext } from '@quendal/kit/shared-context'
import type { DataPortScope } from '@quendal/records/data-port'
import type { QueryClient } from '@tanstack/react-query'
import { useContext } from 'react'
import type { ActionCaller, AppletChannel, FrameOptions } from '../../contract'
import { FrameEventHub } from '../../jobs/event-hub'
import { JobRuns } from '../jobs/job-runs'
import type { SurfaceValue } from '../values/surface-value'
import { detachedChannel } from './detached-channel'
import { FirstAnswerGate } from './first-answer-gate'
import { dataKey } from './keys'

interface ActionContext {
  readonly runId: string
  readonly by: ActionCaller
  readonly viewerId: string | null
}

/** Carries out an action of the page. What it throws is the action's error. */
export type ActionHandler = (input: unknown, context: ActionContext) => unknown

/** What does not change while a frame shows one channel. */
export interface FrameCore {
  readonly channel: AppletChannel
  readonly hub: FrameEventHub
  readonly queryClient: QueryClient
  readonly dataScope: DataPortScope
  /** By the names of the actions. */
  readonly actions: Map<string, ActionHandler>
  /** What its parts share, by name. */
  readonly values: Map<string, SurfaceValue>
  readonly runs: JobRuns
  readonly firstAnswer: FirstAnswerGate
  /** Called once the frame has gone. */
  readonly whenGone: Set<() => void>
  /** False outside any frame. */
  readonly attached: boolean
}

export interface AppletFrameContext extends FrameCore, FrameOptions {
  /** The frame around this one. */
  readonly parent: AppletFrameContext | null
}

export function frameCoreFor(channel: AppletChannel, queryClient = createQueryCache()): FrameCore {
  const hub = new FrameEventHub(channel)
  return {
    channel,
    hub,
    queryClient,
    dataScope: { port: channel.data, portKey: dataKey(channel), queryClient, events: hub },
    actions: new Map(),
    values: new Map(),
    runs: new JobRuns({ channel, hub, queryClient }),
    firstAnswer: new FirstAnswerGate(),
    whenGone: new Set(),
    attached: channel !== detachedChannel,
  }
}

/** Shared, since stored code and the page may each hold a copy of the kit. */
export const FrameContext = sharedContext<AppletFrameContext | null>('quendal.applets.frameContext', null)

const detachedFrame = () =>
  globalSlot<AppletFrameContext>('quendal.applets.detached', () => ({ ...frameCoreFor(detachedChannel), parent: null }))

/** The applet around. Outside of any, each of its calls answers that the frame is missing. */
export const useFrame = (): AppletFrameContext => useContext(FrameContext) ?? detachedFrame()
