import { tellEach } from '@quendal/data/listeners'

/** Calls every listener, even if one of them throws or leaves meanwhile. `label` says in the log whose listener it is. */
export function tellAll<Given extends readonly unknown[]>(
  listeners: Iterable<(...given: Given) => void>,
  label: string,
  ...given: Given
): void {
  tellEach(listeners, `intelligence: ${label} threw; the others were still told`, (listener) => listener(...given))
}
