import type { AppletChannel } from '../../contract'

/** Begins the key of everything that is cached of an applet. */
export const frameKey = ({ hostId }: Pick<AppletChannel, 'hostId'>) => ['applets', hostId] as const

/** Begins the key of what the applet's port has read. */
export const dataKey = (channel: Pick<AppletChannel, 'hostId'>) => [...frameKey(channel), 'data'] as const

/** The key of a job's past runs. */
export const runsKey = (channel: Pick<AppletChannel, 'hostId'>, jobKey: string) =>
  [...frameKey(channel), 'runs', jobKey] as const
