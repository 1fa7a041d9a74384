import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { render, renderHook } from 'vitest-browser-react'
import { useElementSize, useHydrationSettledValue, useInView, watchIntersection } from '.'

function addElement(style = ''): HTMLElement {
  const element = Object.assign(document.createElement('div'), { style })
  document.body.append(element)
  onTestFinished(() => element.remove())
  return element
}

test('elements with one margin share an observer, which ends with the last of them', async () => {
  const observed = vi.spyOn(IntersectionObserver.prototype, 'observe')
  const ended = vi.spyOn(IntersectionObserver.prototype, 'disconnect')
  onTestFinished(() => void vi.restoreAllMocks())
  const [near, far] = [addElement('height: 10px'), addElement('position: absolute; top: 5000px; height: 10px')]
  const heard: string[] = []
  const stopOld = watchIntersection(near, '1px', () => heard.push('old'))
  const stopNear = watchIntersection(near, '1px', (isIn) => heard.push(`near ${isIn}`))
  const stopFar = watchIntersection(far, '1px', (isIn) => heard.push(`far ${isIn}`))
  stopOld()
  await expect.poll(() => heard.toSorted()).toEqual(['far false', 'near true'])
  expect(new Set(observed.mock.contexts).size).toBe(1)
  stopNear()
  expect(ended).not.toHaveBeenCalled()
  stopFar()
  expect(ended).toHaveBeenCalledOnce()
})

test.for([false, true])('an element in view is seen, unless that is not asked (on attach: %s)', async (onAttach) => {
  function Watched({ enabled }: { enabled: boolean }) {
    const { ref, inView } = useInView({ enabled, observeOnAttach: onAttach })
    return <p ref={ref}>{String(inView)}</p>
  }
  const { container, rerender } = await render(<Watched enabled />)
  await expect.poll(() => container.textContent).toBe('true')
  await rerender(<Watched enabled={false} />)
  expect(container.textContent).toBe('false')
})

test('a size counts the border, and stays when the element goes', async () => {
  function Measured({ border }: { border: number }) {
    const [gone, setGone] = useState(false)
    const { ref, width, height } = useElementSize({ beforePaint: true })
    return (
      <>
        {!gone && (
          <div ref={ref} style={{ width: 50, height: 20, borderTop: `${border}px solid`, boxSizing: 'content-box' }} />
        )}
        <button type="button" onClick={() => setGone(true)}>{`${width} × ${height}`}</button>
      </>
    )
  }
  const { container, rerender } = await render(<Measured border={0} />)
  await expect.poll(() => container.textContent).toBe('50 × 20')
  await rerender(<Measured border={5} />)
  await expect.poll(() => container.textContent).toBe('50 × 25')
  container.querySelector('button')?.click()
  await expect.poll(() => container.childElementCount).toBe(1)
  expect(container.textContent).toBe('50 × 25')
})

test('a value holds still until the streamed parts of the document are there', async () => {
  const part = addElement()
  part.innerHTML = '<!--$~--><template id="B:0"></template>'
  const { result, rerender } = await renderHook((value) => useHydrationSettledValue(value), { initialProps: 'first' })
  await rerender('second')
  expect(result.current).toBe('first')
  part.replaceChildren()
  await expect.poll(() => result.current).toBe('second')
})
