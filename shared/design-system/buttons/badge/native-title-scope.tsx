import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, useContext } from 'react'

const NativeTitleContext = sharedContext('@quendal/design-system/native-title-scope', false)

/** Inside a scope set to true the browser shows a badge's full text, and not the layer of title tips. */
export function NativeTitleScope({ value, children }: { value: boolean; children: ReactNode }) {
  return <NativeTitleContext value={value}>{children}</NativeTitleContext>
}

export const useNativeTitleScope = (): boolean => useContext(NativeTitleContext)

/** The attribute that offers a text in full where it may be cut. */
export function useFullTextAttribute(text: string | undefined) {
  return useNativeTitleScope() ? { title: text } : { 'data-orvek-title': text }
}
