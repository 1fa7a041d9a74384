import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Clock } from '@quendal/window-layer/port'
import { isFromOtherAccount } from './other-account'

/** As long as a sign-in waits for its code. Browsers may open late, or open their last tabs once more. */
const ANSWERS_FOR_MS = 15 * 60_000
/** A browser that has not come by then may never reach this computer, as where it sends everything through a proxy. */
const COMES_WITHIN_MS = 30_000

/**
 * Any account on the computer can read a browser's command line. With a sign-in's address from there, somebody could sign
 * in as themselves, and lead the person's browser back with the code of that: the person would go on in a stranger's
 * account. So the browser is given an address on this computer, which leads on to the real one for nobody else, and is gone
 * when somebody else has tried it.
 */
export class HiddenAddresses {
  readonly #clock: Pick<Clock, 'now' | 'after'>
  #awaitedSince: number | null = null

  constructor(clock: Pick<Clock, 'now' | 'after'>) {
    this.#clock = clock
  }

  /** What to open in place of the address. That is the address itself when the last one that was hidden never opened. */
  async hide(address: string): Promise<string> {
    if (this.#awaitedSince !== null && this.#clock.now() - this.#awaitedSince >= COMES_WITHIN_MS) {
      this.#awaitedSince = null
      return address
    }

    const path = `/${randomBytes(32).toString('base64url')}`
    const server = createServer((request, response) => {
      if (request.url !== path) {
        response.writeHead(404).end()
        return
      }
      this.#awaitedSince = null
      // To find out who asks takes long enough that somebody who goes on asking could freeze the application.
      if (isFromOtherAccount(request.socket)) stop()
      else response.writeHead(302, { location: address, 'cache-control': 'no-store' }).end()
    })
    const stop = () => server.close().closeAllConnections()
    await once(server.listen(0, '127.0.0.1'), 'listening')
    this.#awaitedSince ??= this.#clock.now()
    this.#clock.after(ANSWERS_FOR_MS, stop)
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`
  }
}
