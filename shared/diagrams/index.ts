// Draws figures: charts now, graphs and maps to come. Whoever shows one loads it late, since its libraries are large.
export {}
