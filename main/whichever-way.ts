/** For work whose failure is told elsewhere, as a load's is by its page's events, or can be told to nobody. */
export async function whicheverWay(work: Promise<unknown>): Promise<void> {
  await Promise.allSettled([work])
}
