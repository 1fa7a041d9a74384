import type { Clock, ProcessEnd } from '../../port'
import type { FromHost, Handlers, SystemState } from '../../wire'
import type { HostLink } from '../host-link'
import type { CoreApp } from '.'

const MOST_DEATHS = 3
const DEATHS_WITHIN_MS = 60_000

interface Supervised {
  readonly link: HostLink
  readonly app: CoreApp
  readonly clock: Clock
  readonly handlers: Omit<Handlers<FromHost>, 'ready'>
  /** Tells a new host what it must know before anything else. */
  brief(): void
  systemKnown(system: SystemState): void
  loseWindows(): void
  report(problem: string): void
}

/** Starts the host, and again whenever it dies, until that is plainly of no use. */
export function superviseHost({ link, app, clock, handlers, brief, systemKnown, loseWindows, report }: Supervised) {
  let deaths: readonly number[] = []
  let givenUp = false

  function ready(system: SystemState): void {
    systemKnown(system)
    if (!app.isReady()) app.becomeReady()
    else if (!givenUp) app.emit('windows-possible')
  }

  function start(): void {
    link.start({ ...handlers, ready }, died)
    brief()
  }

  function died(end: ProcessEnd): void {
    if (givenUp) return
    if (!app.isReady() || end.reason === 'launch-failed') {
      report(`the window process could not start (${end.reason}, ${end.exitCode})`)
      app.exit(1)
      return
    }
    deaths = [...deaths.filter((at) => clock.now() - at < DEATHS_WITHIN_MS), clock.now()]
    givenUp = deaths.length >= MOST_DEATHS
    app.emit('child-process-ended', { type: 'window-host', ...end })
    app.emit('windows-lost')
    loseWindows()
    if (app.isQuitting) return
    start()
    if (givenUp) giveUp()
  }

  /** The last host is started only to say so. */
  function giveUp(): void {
    const message = `${app.name} has to close`
    const detail = 'Its windows stopped working three times within a minute. Please open it again.'
    report(`${message}. ${detail}`)
    const exit = () => app.exit(1)
    link.ask('dialog.show', { type: 'error', message, detail, buttons: ['OK'] }).then(exit, exit)
  }

  start()
}
