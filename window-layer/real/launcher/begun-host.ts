import { readFileSync } from 'node:fs'
import { Socket } from 'node:net'

/** The launcher's word for a window process that it has begun beside this one: its id, and our end of its pipe. */
const BEGUN_HOST = 'COMPANY_APP_BEGUN_HOST'

/** Its exit status in the system's own form, which is kept until this process ends: Node does not know of the child. */
function statusOf(id: number): number {
  try {
    return Number(readFileSync(`/proc/${id}/stat`, 'utf8').trim().split(' ').at(-1))
  } catch {
    return 0
  }
}

export interface BegunHost {
  /** Of its process; none where that could not be started. */
  readonly id: number | undefined
  readonly pipe: Socket
  kill(signal: NodeJS.Signals): void
  onEnd(ended: (status: number | null, signal: number) => void): void
}

/** It serves once: when it has died, the next is started in the usual way. */
export function takeBegunHost(env: NodeJS.ProcessEnv): BegunHost | null {
  const begun = /^(\d+):(\d+)$/.exec(env[BEGUN_HOST] ?? '')
  delete env[BEGUN_HOST]
  if (!begun) return null
  const [id, fd] = [Number(begun[1]), Number(begun[2])]
  const pipe = new Socket({ fd, readable: true, writable: true })
  return {
    id,
    pipe,
    kill: (signal) => void process.kill(id, signal),
    onEnd: (ended) =>
      pipe.once('close', () => {
        const status = statusOf(id)
        const signal = status & 127
        ended(signal === 0 ? status >> 8 : null, signal)
      }),
  }
}
