// What the parts of a frame read of its applet, once for all of them.
import { DataRefusal, unwrapResult } from '@quendal/data/query'
import { queryOptions } from '@tanstack/react-query'
import { type AppletChannel, type AppletError, type AppletJob, appletRefusal, toAppletError } from '../../contract'
import type { AppletFrameContext } from './context'
import { frameKey } from './keys'

const MOST_RETRIES = 2

/** The error behind what a query threw. */
export const errorOfQuery = (thrown: unknown): AppletError =>
  toAppletError(thrown instanceof DataRefusal ? thrown.error : thrown)

/** In a silent network each request takes long to fail, and the person should be told after the first. */
const hasTimedOut = ({ message }: AppletError) => /timed out/i.test(message)

/** A refusal that would be the same again isn't retried. */
function retry(failures: number, thrown: unknown): boolean {
  const error = errorOfQuery(thrown)
  return error.retryable && !hasTimedOut(error) && failures < MOST_RETRIES
}

export const recordQuery = (channel: AppletChannel) =>
  queryOptions({
    queryKey: [...frameKey(channel), 'record'],
    queryFn: () => channel.record(),
    staleTime: Number.POSITIVE_INFINITY,
    retry,
  })

const DESCRIPTION_FRESH_MS = 60_000

export const describeQuery = (channel: AppletChannel, jobKey: string) =>
  queryOptions({
    queryKey: [...frameKey(channel), 'describe', jobKey],
    queryFn: async () => unwrapResult(await channel.intelligence.describe(jobKey)),
    staleTime: DESCRIPTION_FRESH_MS,
    retry,
  })

export const noSuchJob = (alias: string) => appletRefusal('job_not_found', `This Applet has no job named "${alias}".`)

export const jobOf = (mandates: readonly AppletJob[], alias: string) => mandates.find((job) => job.alias === alias)

export const readRecord = ({ queryClient, channel }: Pick<AppletFrameContext, 'queryClient' | 'channel'>) =>
  queryClient.fetchQuery(recordQuery(channel))
