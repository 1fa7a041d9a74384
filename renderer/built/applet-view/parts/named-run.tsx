import { RunFollower } from '@quendal/applets/jobs/run-follower'
import { frameCoreFor } from '@quendal/applets/kit/frame/context'
import { runViewOf } from '@quendal/applets/kit/jobs/job-session'
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { AppletHost } from '../../applets/host/page-hosts'
import { useAppletHost } from '../channels'
import { RunView } from './run-view'

/** A run that a framed page names by its id, as it goes on. */
export function NamedRun({ requestId }: { requestId: string }) {
  const host = useAppletHost()
  return host && <FollowedRun key={requestId} host={host} requestId={requestId} />
}

function FollowedRun({ host, requestId }: { host: AppletHost; requestId: string }) {
  const follower = useMemo(
    () => new RunFollower(frameCoreFor(host), { requestId, conversationId: '', mandateKey: '' }, () => {}),
    [host, requestId],
  )
  useEffect(() => {
    void follower.follow({ mayRejoin: true })
    return () => follower.stop()
  }, [follower])
  const state = useSyncExternalStore(follower.state.subscribe, follower.state.get)
  return <RunView view={runViewOf({ ...state, answer: (values) => follower.answer(values) })} />
}
