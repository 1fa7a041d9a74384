import { createContext, use } from 'react'

/** How high the opened parts of rows are. Rows that aren't drawn keep their place by it. */
interface OpenedHeights {
  set(rowId: string, height: number): void
}

const OpenedHeightsContext = createContext<OpenedHeights>({ set() {} })
export const OpenedHeightsProvider = OpenedHeightsContext.Provider
export const useOpenedHeights = (): OpenedHeights => use(OpenedHeightsContext)
