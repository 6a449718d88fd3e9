// What lies about on the table and is nobody's, such as a spent case: it gives way to parts.
#pragma once

class Litter {
public:
    virtual ~Litter() = default;
    virtual bool isLitter() const = 0;
};
