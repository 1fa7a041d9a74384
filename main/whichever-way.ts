/** Ends when the load has, whichever way. The page's own events tell of a failure, to whoever can act on it. */
export async function whicheverWay(load: Promise<unknown>): Promise<void> {
  await Promise.allSettled([load])
}
