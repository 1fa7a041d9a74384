// Draws figures: charts, graphs, diagrams and maps. Whoever shows one loads it late, since its libraries are large.
export {}
