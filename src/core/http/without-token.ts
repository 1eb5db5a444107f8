import { HttpContextToken } from '@angular/common/http';

/** Marks a request that must not contain the stored token, such as one to an unchecked server. */
export const WITHOUT_TOKEN = new HttpContextToken(() => false);
