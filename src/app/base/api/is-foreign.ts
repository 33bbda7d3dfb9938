import { HttpContextToken } from '@angular/common/http';

/** Marks a request to a service that isn't the practice's: its maintenance doesn't concern the app. */
export const isForeign = new HttpContextToken(() => false);
