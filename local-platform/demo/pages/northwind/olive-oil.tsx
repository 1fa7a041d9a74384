export default function OliveOil() {
  return (
    <article className="mx-auto w-full max-w-6xl space-y-4 px-4 py-10 *:max-w-2xl sm:px-6">
      <h1 className="font-semibold text-2xl">Keeping olive oil</h1>
      <p>Keep it cool, dark and closed, and it lasts two years. Once it is open, use it within two months.</p>
      <p>In the cold it turns cloudy. That does no harm: at room temperature it clears again.</p>
    </article>
  )
}
