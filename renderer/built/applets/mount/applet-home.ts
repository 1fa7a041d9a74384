import { createContext } from 'react'

/** The organization of the applet around. */
export const AppletHomeContext = createContext<string | undefined>(undefined)
