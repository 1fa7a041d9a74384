import {
  type AppletChannel,
  type AppletRecord,
  type AppletViewer,
  chosenWorkplaceOf,
  toAppletError,
  trustFor,
} from '@quendal/applets/contract'
import { StandIn } from '@quendal/applets/kit/embeds/stand-in'
import { onPersonChange } from '@quendal/auth/custody/person-change'
import type { ScopeSpec } from '@quendal/code-runtime/scope/prepare'
import { whenDrawn } from '@quendal/kit/when-drawn'
import { ActsOffered } from '@quendal/rich-content/contexts/acts'
import { HomeContext } from '@quendal/rich-content/contexts/home'
import { useEffect, useMemo, useState } from 'react'
import { useRetryWhenBack } from '../../retry-when-back'
import { noteDrawn, noteShown, whileShown } from '../trust/while-shown'
import type { AppletMountOptions, MountResult } from './mount-options'
import { prepareApplet } from './prepare-applet'

interface AppletMountProps {
  channel: AppletChannel
  /** The modules and values that the page gives to stored code. */
  scope: ScopeSpec
  /** Another object starts the applet anew. */
  options: AppletMountOptions
}

/** One start of an applet, which another channel, other options or another person end. */
interface Start {
  readonly round: number
}

interface Prepared {
  readonly by: Start
  readonly result: MountResult
  readonly offersActs: boolean
  readonly organizationId: string | undefined
}

const NOT_PREPARED: Partial<Prepared> = {}

/** Draws the applets inside an applet like the one around them. */
const nestedIn = (scope: ScopeSpec, options: AppletMountOptions) => (channel: AppletChannel) => (
  <AppletMount {...{ channel, scope, options }} />
)

interface Keeper<Kept, Value> {
  read(appletId: string, name: string): Promise<Kept>
  write(appletId: string, name: string, value: Value): Promise<void>
}

/**
 * What somebody writes in an applet, what it answers and what they agree to there is for the organization that it belongs to.
 * It may pass to another one, which would else get all of that. What they do in a stranger's applet is also for the organization
 * that they do it for.
 */
function keptHere<Kept, Value>(
  viewer: AppletViewer,
  record: AppletRecord,
  all: Keeper<Kept, Value>,
): Keeper<Kept, Value> {
  const placeHere = (appletId: string) =>
    [record.organizationId, chosenWorkplaceOf(viewer, record) ?? '', appletId].join('/')
  return {
    read: (appletId, name) => all.read(placeHere(appletId), name),
    write: (appletId, name, value) => all.write(placeHere(appletId), name, value),
  }
}

/** Draws an applet, whatever form it has. */
export function AppletMount({ channel, scope, options }: AppletMountProps) {
  const [round, setRound] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them makes it another start.
  const start = useMemo((): Start => ({ round }), [channel, scope, options, round])
  const [prepared, setPrepared] = useState<Prepared>()
  const { result, offersActs = false, organizationId } = prepared?.by === start ? prepared : NOT_PREPARED
  const [tries, setTries] = useState(0)
  useRetryWhenBack(() => setTries(tries + 1), result?.ok === false && result.error.retryable)

  useEffect(() => noteShown(channel), [channel])
  useEffect(() => {
    if (result?.ok) whenDrawn((now) => noteDrawn(channel, now))
  }, [channel, result])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each try prepares it anew, behind what the last one said.
  useEffect(() => {
    let isWanted = true
    let viewerId: string | null | undefined
    let offersActs = false
    let organizationId: string | undefined

    async function prepare(): Promise<MountResult> {
      const [record, viewer] = await Promise.all([channel.record(), channel.viewer()])
      viewerId = viewer.userId
      const trust = trustFor(viewer, record)
      offersActs = trust.offers !== 'never'
      organizationId = record.organizationId
      const { confirmSpend, jobRuns, kept } = options.frame ?? {}
      const frame = {
        renderApplet: nestedIn(scope, options),
        ...options.frame,
        ...(confirmSpend && { confirmSpend: whileShown(channel, confirmSpend) }),
        ...(jobRuns && { jobRuns: keptHere(viewer, record, jobRuns) }),
        ...(kept && { kept: keptHere(viewer, record, kept) }),
      }
      return prepareApplet({ channel, record, trust, scope, options: { ...options, frame } })
    }
    prepare()
      .catch((thrown): MountResult => ({ ok: false, error: toAppletError(thrown) }))
      .then((next) => {
        if (isWanted) setPrepared({ by: start, result: next, offersActs, organizationId })
      })
    const stop = onPersonChange((userId) => {
      // A visitor who signs in goes on where they are. Nobody else may find what they had before them.
      if (viewerId !== null && viewerId !== userId) setRound((before) => before + 1)
      else viewerId = userId
    })
    return () => {
      isWanted = false
      stop()
    }
  }, [channel, scope, options, start, tries])

  if (!result) return <div data-applet-loading={channel.hostId} aria-busy="true" />
  if (!result.ok) return <StandIn what="applet-error">{result.error.message}</StandIn>
  return (
    <ActsOffered value={offersActs}>
      <HomeContext value={organizationId}>
        <result.Component />
      </HomeContext>
    </ActsOffered>
  )
}
