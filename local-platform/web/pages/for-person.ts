/*
 * Wraps a page so that `show` runs only with a known person. Anybody else is redirected to
 * `/sign-in`, with the path they wanted as `next`.
 */
import type { Context } from 'hono'
import type { Person } from '../../auth/people'
import type { Services } from '../../services'
import { pathOf } from '../carry'
import { visitorOf } from '../visit'

/** A page that asks a visitor to sign in first. */
export const forPerson =
  (services: Services, show: (c: Context, person: Person) => Promise<Response> | Response) => async (c: Context) => {
    const visitor = await visitorOf(c, services)
    return visitor
      ? show(c, visitor.person)
      : c.redirect(`/sign-in?${new URLSearchParams({ next: pathOf(new URL(c.req.url)) })}`)
  }
