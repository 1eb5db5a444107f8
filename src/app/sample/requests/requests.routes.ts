import { inTimeArea } from '../in-time-area';
import { SampleRequests } from './sample-requests';

export default inTimeArea(SampleRequests);
