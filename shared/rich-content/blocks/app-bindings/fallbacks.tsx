// What stands in for a missing member. Hooks answer the same value each time, or the effects that depend on it would
// run without end.

import type { ReactNode } from 'react'
import { BARE_HOST_ATTRS } from '../../host/missing'

export const nothing = () => undefined
export const no = () => false
export const nothingLater = () => Promise.resolve(undefined)

export const Wrapper = ({ children }: { children?: ReactNode }) => (
  <div {...BARE_HOST_ATTRS} className="contents">
    {children}
  </div>
)
