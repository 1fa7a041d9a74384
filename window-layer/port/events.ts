/** Takes a listener away again. */
export type Unlisten = () => void

/** The events of one thing, by name, each with its listener's arguments. */
export interface Emits<Events extends Record<keyof Events, readonly unknown[]>> {
  on<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): Unlisten
  once<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): Unlisten
}

/** Something about to happen that any listener may stop, before it returns. */
export interface Cancellable {
  cancel(): void
}
