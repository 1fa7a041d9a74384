import { hearUnlessByScript } from './unless-by-script'

const presses = new WeakSet<Event>()

if (typeof window !== 'undefined') {
  hearUnlessByScript(['click'], (event) => {
    if (event.isTrusted) presses.add(event)
  })
}

/**
 * Whether a person has made the click, and no script. Apps that an organization has written in code run in the page itself, and
 * could say yes to what the person is asked about them.
 */
export const isByPerson = (click: Event): boolean => presses.has(click)
