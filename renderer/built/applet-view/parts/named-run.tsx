import type { AppletChannel, FrameOptions } from '@quendal/applets/contract'
import { RunFollower } from '@quendal/applets/jobs/run-follower'
import { frameCoreFor } from '@quendal/applets/kit/frame/context'
import { runViewOf } from '@quendal/applets/kit/jobs/job-session'
import { agreesToPress } from '@quendal/applets/kit/jobs/spending'
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import { whileShown } from '../../applets/trust/while-shown'
import { useAppletHost } from '../channels'
import { RunView } from './run-view'

interface NamedRunProps {
  readonly requestId: string
  readonly confirmSpend: NonNullable<FrameOptions['confirmSpend']>
}

/** A run that a framed page names by its id, as it goes on. */
export function NamedRun(props: NamedRunProps) {
  const host = useAppletHost()
  return host && <FollowedRun key={props.requestId} host={host} {...props} />
}

function FollowedRun({ host, requestId, confirmSpend }: NamedRunProps & { host: AppletChannel }) {
  const follower = useMemo(
    () => new RunFollower(frameCoreFor(host), { requestId, conversationId: '', mandateKey: '' }, () => {}),
    [host, requestId],
  )
  useEffect(() => {
    void follower.follow({ mayRejoin: true })
    return () => follower.stop()
  }, [follower])
  const state = useSyncExternalStore(follower.state.subscribe, follower.state.get)
  const agrees = () => agreesToPress({ channel: host, confirmSpend: whileShown(host, confirmSpend) }, requestId)
  return <RunView view={runViewOf({ ...state, answer: (values) => follower.answer(values, agrees) })} />
}
