import type { BuiltChat } from '../chat'
import { parseAddress } from '../places'
import type { Opened } from '../published-apps'

/** What the built form has to know of an app to draw it. */
export interface BuiltPointer {
  readonly app: string
  readonly applet?: string
  /** `start` is the path and query of the company's start page. */
  readonly company?: { readonly slug: string; readonly start: string }
  /** Absent while the app's chat is off. */
  readonly chat?: BuiltChat
  /** The company's id. */
  readonly organization?: string
  /** Nobody is signed in to whom the platform would say more. The page asks for a sign-in, and for nothing else. */
  readonly signedOut?: true
}

export function builtPointerFor(app: string, published: Opened): BuiltPointer {
  const { applet, companySlug, companyId, start, chat } = published
  return {
    app,
    ...(applet && { applet }),
    ...(companySlug && start && { company: { slug: companySlug, start: startPath(start) } }),
    ...(chat?.on && {
      chat: {
        ...(chat.assistant ? { assistant: chat.assistant } : {}),
        ...(chat.sharedWithCompany && { sharedWithCompany: true }),
        companyId: companyId ?? null,
      },
    }),
    ...(companyId && { organization: companyId }),
  }
}

export function startPath(start: string): string {
  const url = parseAddress(start)
  return url ? url.pathname + url.search : '/'
}
