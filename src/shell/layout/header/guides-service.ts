export interface Tour {
  /** The view that the tour belongs to. */
  viewName: string;
  titulo: string;
}

/** A host's source of guided tours. The client itself brings none. */
export interface GuidesService {
  getTours(): Promise<Tour[]>;
  startTour(tour: Tour): void;
}
