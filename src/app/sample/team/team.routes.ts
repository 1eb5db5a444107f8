import { inTimeArea } from '../in-time-area';
import { SampleTeam } from './sample-team';

export default inTimeArea(SampleTeam);
