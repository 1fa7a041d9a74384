import { createContext, use } from 'react'

const RowLinkContext = createContext((href: string) => href)
export const RowLinkProvider = RowLinkContext.Provider

/** Has the link of a row carry what the table's address says, so that the way back leads to the same table. */
export const useRowLink = (): ((href: string) => string) => use(RowLinkContext)
