import { HttpContextToken } from '@angular/common/http';

/** Marks a request that must not get the stored token, such as one to an address that nobody vouches for yet. */
export const WITHOUT_TOKEN = new HttpContextToken(() => false);
