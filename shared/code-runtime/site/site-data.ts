import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext } from 'react'
import { ACCOUNT_KEY, STORED_PAGE_HOOKS } from '../stored-page'

// biome-ignore lint/suspicious/noExplicitAny: Each company's page files read what their own site holds.
export type SiteValue = any

export const SiteDataContext = sharedContext<Readonly<Record<string, SiteValue>>>('quendal.code-runtime.site-data', {})

type SiteActionAnswer = { readonly ok: true } | { readonly ok: false; readonly error: string }

export type SiteActionRunner = (action: string, given: Readonly<Record<string, unknown>>) => Promise<SiteActionAnswer>

/** Runs what a part of the site does on the platform; nothing where a page cannot do anything there. */
export const SiteActionsContext = sharedContext<SiteActionRunner | undefined>(
  'quendal.code-runtime.site-actions',
  undefined,
)

const EMPTY: SiteValue = Object.freeze({})

/** A key that the site lacks reads as an empty record, so that a page file can take it apart. */
const hookFor = (key: string) => (): SiteValue => {
  const value = ownValue(useContext(SiteDataContext), key)
  return value === undefined ? EMPTY : value
}

export const useCompany = hookFor(STORED_PAGE_HOOKS.useCompany)
export const useViewer = hookFor(STORED_PAGE_HOOKS.useViewer)
export const useNav = hookFor(STORED_PAGE_HOOKS.useNav)
export const useSite = hookFor(STORED_PAGE_HOOKS.useSite)
export const usePlaced = hookFor(STORED_PAGE_HOOKS.usePlaced)
export const useSignIn = hookFor(STORED_PAGE_HOOKS.useSignIn)
export const useMine = hookFor(STORED_PAGE_HOOKS.useMine)
export const useSections = hookFor(STORED_PAGE_HOOKS.useSections)
export const useTeams = hookFor(STORED_PAGE_HOOKS.useTeams)
export const usePeople = hookFor(STORED_PAGE_HOOKS.usePeople)
export const useKpis = hookFor(STORED_PAGE_HOOKS.useKpis)
export const useTeam = hookFor(STORED_PAGE_HOOKS.useTeam)
export const useForm = hookFor(STORED_PAGE_HOOKS.useForm)
export const useMembership = hookFor(STORED_PAGE_HOOKS.useMembership)

/** The addresses of the person's account. */
export const useAccount = hookFor(ACCOUNT_KEY)
