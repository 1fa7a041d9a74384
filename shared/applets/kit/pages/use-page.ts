import { useQuery } from '@tanstack/react-query'
import { useCallback, useMemo } from 'react'
import type { AppletPage } from '../../contract'
import { useFrame } from '../frame/context'
import { recordQuery } from '../frame/queries'
import { matchPage } from './match-page'
import { goTo, useRoute } from './navigation'
import { pageTitleOf } from './page-title'

const NO_PAGES: readonly AppletPage[] = []
const AT_ROOT: readonly string[] = []

export const shownTitle = ({ title, path }: AppletPage) => title || pageTitleOf(path)

export function useAppletPages() {
  const { channel, queryClient } = useFrame()
  const { data } = useQuery(recordQuery(channel), queryClient)
  return { pages: data?.pages ?? NO_PAGES, isRead: data !== undefined }
}

/** Where in the applet the person is: the page, and the parameters of its path. */
export function usePage() {
  const { channel } = useFrame()
  const { pages } = useAppletPages()
  const route = useRoute()
  const navigate = useCallback((to: string) => goTo(channel, to), [channel])
  return useMemo(() => {
    const path = route?.path ?? AT_ROOT
    const found = matchPage(pages, path)
    const page = found?.page ?? (path.length === 0 ? pages[0] : undefined)
    return {
      path,
      page: page ? { path: page.path, title: shownTitle(page) } : { path: `/${path.join('/')}`, title: '' },
      params: { ...route?.params, ...found?.params },
      navigate,
    }
  }, [pages, route, navigate])
}
