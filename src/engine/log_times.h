#pragma once

namespace engine {

// From now on each line of the log begins with the time, unless whoever collects them notes that.
void tellTimes();

}  // namespace engine
