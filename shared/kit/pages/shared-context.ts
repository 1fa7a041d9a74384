import { type Context, createContext } from 'react'
import { type GlobalSlotKey, globalSlot } from '../values/global-slot'

/** A context that every copy of a module in the page shares, so that one copy's provider reaches another's readers. */
export function sharedContext<Value>(key: GlobalSlotKey, defaultValue: Value): Context<Value> {
  return globalSlot(key, () => createContext(defaultValue))
}
