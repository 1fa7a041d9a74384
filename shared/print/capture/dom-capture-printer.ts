import type { Printer } from '../options/printer'

/** Names something that the page itself saves as a PDF, so that its print does nothing. */
export const createDomCapturePrinter = (label: string): Printer<unknown, void> => ({
  label: `Print ${label}`,
  variants: [],
  print: async () => {},
})
