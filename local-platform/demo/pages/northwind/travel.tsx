export default function Travel() {
  return (
    <article className="mx-auto w-full max-w-6xl space-y-4 px-4 py-10 *:max-w-2xl sm:px-6">
      <h1 className="font-semibold text-2xl">Travel</h1>
      <p>Take the train where it takes less than six hours, and keep the receipts.</p>
    </article>
  )
}
