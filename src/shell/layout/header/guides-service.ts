export interface Tour {
  viewName: string;
  titulo: string;
}

/** A source of guided tours, which an organisation can add. The client itself has none. */
export interface GuidesService {
  getTours(): Promise<Tour[]>;
  startTour(tour: Tour): void;
}
