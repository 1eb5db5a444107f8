import { inject } from '@angular/core';
import type { AppInfo } from '../../framework/views/toolbar/app-info';
import { ToolbarService } from '../../framework/views/toolbar/toolbar-service';

/** For the layout and its parts, which the portal creates only after it has set this. */
export function injectAppInfo(): AppInfo {
  const info = inject(ToolbarService).getAppInfo();
  if (!info) throw new Error('The layout needs AppInfo before it is created');
  return info;
}
