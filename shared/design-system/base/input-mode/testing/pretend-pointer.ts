import { onTestFinished, vi } from 'vitest'

/** A virtual display reports no pointer at all, which reads as a touch host. This gives the running test a mouse. */
export function pretendMouse(): void {
  const real = window.matchMedia.bind(window)
  const spy = vi
    .spyOn(window, 'matchMedia')
    .mockImplementation((query) => real(/hover: none|pointer: coarse/.test(query) ? 'not all' : query))
  onTestFinished(() => spy.mockRestore())
}
