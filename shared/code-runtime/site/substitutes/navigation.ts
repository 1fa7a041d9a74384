/*
 * Gives page code the navigation functions of a framework router, carried out by the browser's own
 * location and history. Without a window the actions do nothing, and the path reads as `/` with an
 * empty query.
 */
import { useMemo } from 'react'
import { isSafeAddress } from '../../stored-page'

const pageWindow = () => (typeof window === 'undefined' ? undefined : window)

function push(address: unknown): void {
  if (isSafeAddress(address)) pageWindow()?.location.assign(address)
}

/** Replaces the page's entry in the history. */
export function redirect(address: unknown): void {
  if (isSafeAddress(address)) pageWindow()?.location.replace(address)
}

/**
 * One object for all renders, so an effect that lists the router doesn't run again because of it.
 */
const ROUTER = {
  push,
  replace: redirect,
  back: () => pageWindow()?.history.back(),
  forward: () => pageWindow()?.history.forward(),
  refresh: () => pageWindow()?.location.reload(),
  prefetch: () => {},
}

export const useRouter = () => ROUTER

export const usePathname = (): string => pageWindow()?.location.pathname ?? '/'

export function useSearchParams(): URLSearchParams {
  const query = pageWindow()?.location.search ?? ''
  // The same object is kept until the query text changes.
  return useMemo(() => new URLSearchParams(query), [query])
}

const NO_PARAMETERS = {}

export const useParams = (): Readonly<Record<string, string>> => NO_PARAMETERS

export function notFound(): void {
  // There is no other page to show.
}
