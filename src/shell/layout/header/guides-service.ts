export interface Tour {
  viewName: string;
  titulo: string;
}

/** A source of guided tours, for the layout's `guiasService`. Our own portal sets none. */
export interface GuidesService {
  getTours(): Promise<Tour[]>;
  startTour(tour: Tour): void;
}
